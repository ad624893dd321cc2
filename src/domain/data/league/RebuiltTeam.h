#pragma once
#include "engine/core/List.h"

class DataAscendStatus;
class DataAscendUpgrade;
class DataBuffAds;
class DataCharacterHero;
class DataMainSkill;
class DataVarkelUpgrade;
struct UserAscendCharacterEntity;
struct UserAscendStatusEntity;
struct UserAscendUpgradeEntity;
struct UserBuffAdsEntity;
struct UserEquipSkill;
struct UserMainSkillEntity;
struct UserVarkelUpgradeEntity;

/// Another player's heroes, ready to fight, with all that their account adds to them. The records come from another
/// game, which may have other tables: what ours don't know is left out.
struct RebuiltTeam {
  List<Ref<DataAscendUpgrade>> AscendUpgrades;
  List<Ref<DataAscendStatus>> AscendStatus;
  List<Ref<DataVarkelUpgrade>> VarkelUpgrades;
  List<Ref<UserEquipSkill>> VarkelAbilities;
  List<Ref<DataCharacterHero>> Characters;
  List<Ref<DataBuffAds>> BuffAds;
  List<Ref<DataMainSkill>> HaveSkills;

  /// From a team of the league or a member of a raid.
  void Rebuild(const auto& dto) {
    RebuildUpgrades(dto.AscendUpgrades, dto.AscendStatus, dto.VarkelUpgrades);
    RebuildAbilities(dto.VarkelAbilities, dto.BuffAds, dto.HaveSkills);
    RebuildHeroes(dto.Characters);
  }

private:
  template <class Entity>
  using Records = const List<Ref<Entity>>&;

  void RebuildUpgrades(Records<UserAscendUpgradeEntity> ascend, Records<UserAscendStatusEntity> statuses,
                       Records<UserVarkelUpgradeEntity> varkel);
  void RebuildAbilities(Records<UserEquipSkill> varkel, Records<UserBuffAdsEntity> buffs,
                        Records<UserMainSkillEntity> skills);
  void RebuildHeroes(Records<UserAscendCharacterEntity> snapshots);
};

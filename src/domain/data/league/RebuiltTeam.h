#pragma once
#include "engine/core/Fields.h"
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

/// What a player sends of their heroes and account to those who fight with or against them.
struct TeamRecord : Record {
  List<Ref<UserAscendCharacterEntity>> Characters;
  List<Ref<UserAscendUpgradeEntity>> AscendUpgrades;
  List<Ref<UserAscendStatusEntity>> AscendStatus;
  List<Ref<UserVarkelUpgradeEntity>> VarkelUpgrades;
  List<Ref<UserEquipSkill>> VarkelAbilities;
  List<Ref<UserMainSkillEntity>> HaveSkills;
  List<Ref<UserBuffAdsEntity>> BuffAds;

  void VisitFields(FieldVisitor& visitor) override;
};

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

  void Rebuild(const TeamRecord& record);
};

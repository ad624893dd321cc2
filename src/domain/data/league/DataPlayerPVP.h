#pragma once
#include <string>

#include "engine/core/List.h"

class DataAscendStatus;
class DataAscendUpgrade;
class DataBuffAds;
class DataCharacterHero;
class DataMainSkill;
class DataVarkelUpgrade;
struct DataPlayerPVPDTO;
struct UserEquipSkill;

/// Another player's published team, ready to fight: the heroes, with all that their account adds to them. What this
/// game's tables don't know is left out.
struct DataPlayerPVP : Object {
  using DTO = DataPlayerPVPDTO;  ///< In "LeagueRecords.h".

  explicit DataPlayerPVP(const Ref<DTO>& dto);
  void Initialize(const Ref<DTO>& dto);

  /// Null where the team has no hero.
  Ref<DataCharacterHero> GetCharacterMain() const;
  /// The hero of the last ascension; null where there was none.
  Ref<DataCharacterHero> GetCharacterShadow() const;

  std::string uid, nick;
  int64_t battle_rate = 0;
  int32_t win = 0, lose = 0;
  int64_t play_time = 0;  ///< Seconds.
  List<Ref<DataAscendUpgrade>> AscendUpgrades;
  List<Ref<DataAscendStatus>> AscendStatus;
  List<Ref<DataVarkelUpgrade>> VarkelUpgrades;
  List<Ref<UserEquipSkill>> VarkelAbilities;
  List<Ref<DataCharacterHero>> Characters;
  List<Ref<DataBuffAds>> BuffAds;
  List<Ref<DataMainSkill>> HaveSkills;
};

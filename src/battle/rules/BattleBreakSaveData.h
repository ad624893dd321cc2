#pragma once
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/team/UserStatisticsEntity.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "framework/save/SaveData.h"

struct StatusRawData : Record {
  uint32_t Uid = 0;  ///< A hero's uid, or a supporter's id.
  int64_t RemainHp = 0;
  FIELDS(Uid, RemainHp)
};

struct WaveInfo : Record {
  int32_t id = 0;
  FIELDS(id)
};

/// The rerolls taken for one offer of abilities.
struct RandomAbilityBreak : Record {
  int32_t Level = 0;  ///< The offer's index among those of its kind.
  int32_t RerollCount = 0, RerollAds = 0, RerollGem = 0, Group = 0;
  FIELDS(Level, RerollCount, RerollAds, RerollGem, Group)
};

/// How a boss battle stood when it was interrupted. It is kept up to date, though no battle is taken up from it.
struct BattleBreakSaveData : SaveData<BattleBreakSaveData> {
  int32_t World = 0, Index = 0, Difficulty = 0;
  float Time = 0;
  int32_t MonsterKill = 0, Continue = 0;
  float ContinueTime = 0;
  int32_t BattleTimeAccel = 0;
  Ref<StatusRawData> HeroStatus;
  List<Ref<StatusRawData>> SupporterStatus = nullptr;
  List<Ref<WaveInfo>> RemainWave;
  List<Ref<UserTreasureEntity>> DropItems;
  List<Ref<UserStatisticsEntity>> Statistics;
  List<Ref<RandomAbilityBreak>> RandomAbility, SpecialAbility;
  List<Ref<UserCharacterRandomAbility>> Abilities;
  uint32_t Exp = 0;
  int32_t BreakCount = 0;
  FIELDS(World, Index, Difficulty, Time, MonsterKill, Continue, ContinueTime, BattleTimeAccel, HeroStatus,
         SupporterStatus, RemainWave, DropItems, Statistics, RandomAbility, SpecialAbility, Abilities, Exp, BreakCount)
  TYPE(Brisolt.Battle.BattleBreakSaveData)

  /// Whether anything is left to fight.
  bool IsValid() const;
  /// The numbers for the user log.
  List<int32_t> GetLogEx() const;
};

/*
 * Holds the conditions, level steps and mission goals in the master tables against the highest
 * values that the same tables and the global config allow. Limits are computed from the data, so
 * raising a cap moves them along, and a row that asks for more fails with its table and id. Most
 * checks look at a row by itself, but upgrade steps, level-independent choices and quests are
 * walked in table order, because what earlier rows grant decides what later ones may ask.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <map>

#include "domain/Player.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/world/DataWorld.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/ability/UnlockRandomAbilityMaster.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/LevelRewardMaster.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/item/EquipMaster.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/mission/MissionMaster.h"
#include "master/stage/WorldMaster.h"

namespace {
/// Of everybody in a table whose abilities come with levels.
template <class T>
void ExpectAbilitiesUpTo(E_GlobalConfig highestLevel, int32_t T::* group) {
  // The member pointer names the column that holds the ability group, which lets one loop serve
  // heroes, pets and supporters. Owners that share a group have its rows checked once for each of
  // them.
  for (auto& owner : T::GetList()) {
    for (auto& row : HeroAbilityMaster::By<&HeroAbilityMaster::GroupKey>((*owner).*group)) {
      EXPECT_LE(row->Level, GlobalConfigMaster::GetInt(highestLevel)) << "HeroAbilityMaster " << row->id;
    }
  }
}

TEST(Conditions, AskForNothingThatNobodyReaches) {
  Player player;
  const int32_t level = GlobalConfigMaster::GetInt(E_GlobalConfig::UserLevelMax);
  const int32_t stage = DataWorld::GetStageTotalCount(), world = DataWorld::GetStageToWorld(stage).World;
  // Keys are condition names as the tables spell them. AscendBestWorld is held against the number
  // of stages, not of worlds.
  const std::map<std::string, int32_t> highest = {{"UserLevel", level},       {"Stage", stage}, {"StageClear", stage},
                                                  {"AscendBestWorld", stage}, {"World", world}, {"WorldClear", world},
                                                  {"StageTarget", stage}};
  // A condition that isn't in the map passes unchecked, so a new kind of condition needs an entry
  // above before its rows are tested.
  auto expect = [&](const std::string& table, int32_t row, const std::string& condition, int64_t needed) {
    if (auto most = highest.find(condition); most != highest.end())
      EXPECT_LE(needed, most->second) << table << ' ' << row << ", " << condition;
  };

  for (auto& row : ContentsControlMaster::GetList())
    expect("ContentsControlMaster", row->Id, row->Condition, row->Param1);
  for (auto& row : UnlockRandomAbilityMaster::GetList())
    expect("UnlockRandomAbilityMaster", row->id, row->ConditionType, row->ConditionValue);
  for (auto& row : LabAbilityMaster::GetList()) expect("LabAbilityMaster", row->id, "UserLevel", row->NeedLevel);
  // Only group 1 is compared with the user level; other groups are not looked at.
  for (auto& row : LevelRewardMaster::By<&LevelRewardMaster::GroupKey>(1))
    expect("LevelRewardMaster", row->id, "UserLevel", row->Level);
  for (auto& row : AscendRewardMaster::GetList()) expect("AscendRewardMaster", row->id, "Stage", row->Stage);
  for (auto& row : EventPassRewardMaster::GetList()) {
    const std::string& type = EventPassMaster::Get(row->GroupKey)->EventType;
    if (type != "StageClear") expect("EventPassRewardMaster", row->id, type, row->NeedPoint);  // counts each clear
  }

  ExpectAbilitiesUpTo(E_GlobalConfig::MaxGrowLevel, &HeroMaster::AbilityGroupId);
  ExpectAbilitiesUpTo(E_GlobalConfig::MaxPetLevel, &PetMaster::HeroAbilityKey);
  ExpectAbilitiesUpTo(E_GlobalConfig::MaxSupporterLevel, &SupporterMaster::HeroAbilityKey);
}

template <class T>
int32_t Highest(int32_t T::* field) {
  // Starting at 0 means that an empty table gives 0, and any goal above 0 that is measured by it
  // fails.
  int32_t highest = 0;
  for (auto& row : T::GetList()) highest = std::max(highest, (*row).*field);
  return highest;
}

/// Of heroes or gear, with all that ascension adds.
int32_t HighestLevel(const char* upgrade, int32_t own) {
  // Needs a row of this type, as the result is used at once. With a cap of 100 of its own, Param1
  // 3 and MaxLevel 30, the answer is 100 + 3 * 30 = 190.
  auto row = AscendUpgradeMaster::GetList().Find([&](auto& row) { return row->Type == upgrade; });
  return own + row->Param1 * row->MaxLevel;
}
int32_t HighestHeroLevel() { return HighestLevel("MaxLevelCharacter", Highest(&HeroMaster::MaxLevel)); }

TEST(Conditions, UpgradesAndChoicesComeAtLevelsThatAreReached) {
  Player player;
  int32_t levels = 0;
  for (auto& upgrade : VarkelUpgradeMaster::GetList()) levels += upgrade->MaxLevel;
  // Each step is checked before its own gain is added, so it can't open itself. A step raises the
  // cap of every upgrade: three upgrades capped at 10 give 30 levels, and a step that adds 5 makes
  // that 45 for the steps after it.
  for (auto& step : VarkelUpgradeLevelMaster::GetList()) {
    EXPECT_LE(step->NeedLevel, levels) << "VarkelUpgradeLevelMaster " << step->Index;
    levels += step->AddMaxLevel * VarkelUpgradeMaster::GetList().Count();
  }

  for (auto group : MembersOf(E_RandomAbilityTableType{}).All()) {
    const bool isByLevel = group.Name == "Default" || group.Name == "Special";
    int32_t choices = 0;  // where the hero's level doesn't count, those that were made do
    // For the other groups the nth row may ask for n at most, which makes the order of the rows
    // part of the check. The macro evaluates its arguments once, so the count rises by one per
    // row.
    for (auto& row : RandomAbilityLevelTableMaster::GetList(E_RandomAbilityTableType(group.Value)))
      EXPECT_LE(row->Level, isByLevel ? HighestHeroLevel() : ++choices) << "RandomAbilityLevelTableMaster " << row->Id;
  }
}

TEST(Conditions, MissionsHaveGoalsThatAreReached) {
  Player player;
  auto setting = [](E_GlobalConfig key) { return GlobalConfigMaster::GetInt(key); };
  const int32_t stages = DataWorld::GetStageTotalCount(), worlds = DataWorld::GetStageToWorld(stages).World;
  // The first awakening level adds nothing, hence the minus one. A skill cap of 100 with 5
  // awakening levels worth 10 each gives 100 + 4 * 10 = 140.
  const int32_t skill = Highest(&MainSkillMaster::MaxLevel) + (setting(E_GlobalConfig::SkillAwakeningMaxLevel) - 1) *
                                                                  setting(E_GlobalConfig::AddLevelByAwakeLevel);
  std::map<int32_t, int32_t> floors;  // by tower
  for (auto& row : WorldMaster::By<&WorldMaster::WorldType>("Challenge")) ++floors[DataWorld::GetChallengeKey(row)];

  // Stands for no limit: no int32_t value is above it, so the comparison always holds. Param falls
  // back to it when a goal names only a target.
  constexpr int32_t any = std::numeric_limits<int32_t>::max();
  struct Goal {
    int32_t Target, Param = any;
  };
  const std::map<std::string, Goal> highest = {
      {"UserLevel", {setting(E_GlobalConfig::UserLevelMax)}},
      {"StageClearTarget", {stages}},
      {"StageClearTargetCount", {stages}},
      {"WorldClear", {worlds, DataWorld::GetStageCount(1)}},
      {"AscendTarget", {any, worlds}},
      {"FarmingDungeonClear", {WorldMaster::By<&WorldMaster::WorldType>("FarmingDungeon").Count()}},
      {"CharacterLevelUp", {any, HighestHeroLevel()}},
      {"CharacterGrowLevelUp", {any, setting(E_GlobalConfig::MaxGrowLevel)}},
      {"UpgradeEquipTarget", {HighestLevel("MaxLevelEquip", Highest(&EquipMaster::MaxLevel))}},
      {"GetEquip", {any, Highest(&EquipMaster::Grade)}},
      {"SkillUpgradeTarget", {skill}},
      {"PetUpgradeTarget", {setting(E_GlobalConfig::MaxPetLevel)}},
      {"UpgradeAscendTarget", {Highest(&AscendUpgradeMaster::MaxLevel)}},
      {"LabAbility", {Highest(&LabAbilityMaster::Level)}}};
  for (auto& row : MissionMaster::GetList()) {
    SCOPED_TRACE(Format("MissionMaster {0}, {1}", row->MissionId, row->MissionType));
    if (auto most = highest.find(row->MissionType); most != highest.end()) {
      EXPECT_LE(row->TargetValue, most->second.Target);
      EXPECT_LE(row->Param, most->second.Param);
    }
    // A tower that has no floors is created here with 0, so a mission for it fails as soon as it
    // asks for one.
    if (row->MissionType == "ChallengeTowerClear") EXPECT_LE(row->TargetValue, floors[row->Param]);
    if (row->MissionType == "WorldClearCount") {
      // World and difficulty have to match in the same row; a world that exists only on another
      // difficulty isn't enough.
      auto isMeant = [&](auto& world) { return world->World == row->Param && world->Difficulty == row->Param3; };
      EXPECT_TRUE(WorldMaster::GetList().Find(isMeant) && row->Param2 <= DataWorld::GetStageCount(row->Param));
      // Each run goes on where the last one ended, and those on hard begin late.
      EXPECT_EQ(row->TargetValue, 1);
      // The count up to the wanted stage must be greater than where the run begins. With 20 stages
      // skipped on hard, a count of 20 leaves nothing to clear and fails, while 21 passes.
      const int32_t before = row->Param3 > 0 ? DataWorld::StagesBeforeHard() : 0;
      EXPECT_GT(DataWorld::GetStageCount(row->Param, row->Param2), before);
    }
  }
}

/// A quest that can't be done yet holds up all behind it. What the account's level opens follows by itself.
TEST(Conditions, NoQuestAsksForWhatIsStillClosed) {
  Player player;
  // What the quests so far have made the player do. Both begin at 0, so the first quest may not
  // need a stage or an ascension.
  int32_t won = 0, ascensions = 0;
  for (auto& row : MissionMaster::By<&MissionMaster::Category>("Quest")) {
    const std::string contents = ToText(DataMission(row).Contents());
    auto lock = ContentsControlMaster::GetList().Find([&](auto& lock) { return lock->Contents == contents; });
    // The lock is compared before this quest's own goal is recorded below, so a quest can't count
    // as its own preparation.
    if (lock && lock->Condition == "Stage") EXPECT_LE(lock->Param1, won) << row->MissionId << " " << contents;
    if (lock && lock->Condition == "Ascend") EXPECT_LE(lock->Param1, ascensions) << row->MissionId << " " << contents;
    // The latest goal replaces the one before, even if it is smaller, so the targets are expected
    // to rise along the chain.
    if (row->MissionType == "StageClearTarget") won = row->TargetValue;
    if (row->MissionType == "Ascend") ascensions = row->TargetValue;
  }
}
}  // namespace

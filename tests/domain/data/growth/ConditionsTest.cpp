#include <gtest/gtest.h>

#include <map>

#include "domain/Player.h"
#include "domain/data/world/DataWorld.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/ability/UnlockRandomAbilityMaster.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/growth/LevelRewardMaster.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"

namespace {
/// Of everybody in a table whose abilities come with levels.
template <class T>
void ExpectAbilitiesUpTo(E_GlobalConfig highestLevel, int32_t T::* group) {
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
  const std::map<std::string, int32_t> highest = {{"UserLevel", level},       {"Stage", stage}, {"StageClear", stage},
                                                  {"AscendBestWorld", stage}, {"World", world}, {"WorldClear", world},
                                                  {"StageTarget", stage}};
  auto expect = [&](const std::string& table, int32_t row, const std::string& condition, int64_t needed) {
    if (auto most = highest.find(condition); most != highest.end())
      EXPECT_LE(needed, most->second) << table << ' ' << row << ", " << condition;
  };

  for (auto& row : ContentsControlMaster::GetList())
    expect("ContentsControlMaster", row->Id, row->Condition, row->Param1);
  for (auto& row : UnlockRandomAbilityMaster::GetList())
    expect("UnlockRandomAbilityMaster", row->id, row->ConditionType, row->ConditionValue);
  for (auto& row : LabAbilityMaster::GetList()) expect("LabAbilityMaster", row->id, "UserLevel", row->NeedLevel);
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
}  // namespace

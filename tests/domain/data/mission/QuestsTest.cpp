/*
 * Checks the quests of the mission table against the parts of the game they lead to and the skills
 * they pay out. Both tests ask ReachedBefore how far a player has come when a quest shows up. They
 * also rely on the order of the rows, which has to rise with MissionId.
 */
#include <map>
#include <set>

#include "domain/Player.h"
#include "domain/data/mission/DataMission.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/item/RewardMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/item/TreasureProbTableMaster.h"
#include "master/mission/MissionMaster.h"

namespace {
/// How far everybody is who sees a quest, by the conditions that open parts of the game.
std::map<std::string, int32_t> ReachedBefore(const MissionMaster& quest) {
  std::map<std::string, int32_t> reached;
  for (auto& row : MissionMaster::GetList()) {
    if (row->Category != "Quest" || row->MissionId >= quest.MissionId) continue;
    // A stage target says how far the player is, so the last row wins; ascensions are counted, so
    // they add up. Targets of 3 and 5 give 5 for Stage, while two ascensions of 1 give 2.
    if (row->MissionType == "StageClearTarget") reached["Stage"] = row->TargetValue;
    if (row->MissionType == "Ascend") reached["Ascend"] += row->TargetValue;
  }
  return reached;
}

std::vector<int32_t> SkillsOf(int32_t reward) {
  std::vector<int32_t> skills;
  for (auto& row : RewardMaster::By<&RewardMaster::GroupKey>(reward)) {
    if (row->ItemType == "Skill") skills.push_back(row->TargetId);
  }
  return skills;
}

/// By the first skill chest, and by the trophies of the hunt that come before the king of the first world.
std::set<int32_t> SkillsTaughtEarly() {
  constexpr int32_t trophies = 36, early = 5;
  std::set<int32_t> skills;
  const int32_t firstChest = GlobalConfigMaster::GetInt(E_GlobalConfig::FirstSkillGacha);
  for (auto& group : TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(firstChest)) {
    for (auto& card : TreasureProbTableMaster::By<&TreasureProbTableMaster::GroupKey>(group->TreasureProbKey))
      skills.insert(card->TargetId);
  }
  for (auto& row : MissionMaster::GetList()) {
    if (row->Category != "Challenge" || row->Group != trophies || row->index > early) continue;
    for (const int32_t skill : SkillsOf(row->Reward)) skills.insert(skill);
  }
  return skills;
}
}  // namespace

TEST(Quests, LeadToEachPartOfTheGameSoonAfterItOpens) {
  Player player;
  const std::set<std::string> insideOthers = {"Dungeon", "PatrolFast"}, behindTheLast = {"DifficultyHard"};
  constexpr int32_t soon = 2;
  for (auto& part : ContentsControlMaster::GetList()) {
    const bool opensOnTheWay = part->Condition == "Stage" || part->Condition == "Ascend";
    if (!opensOnTheWay || insideOthers.contains(part->Contents) || behindTheLast.contains(part->Contents)) continue;
    auto quest = MissionMaster::GetList().Find([&](auto& row) {
      return row->Category == "Quest" && ToText(New<DataMission>(row)->Contents()) == part->Contents;
    });
    if (part->Contents == "Unknown") continue;  // only a story
    ASSERT_TRUE(quest) << part->Contents;
    // The first quest that leads to the part counts. If the part opens at 10, the quest may come
    // at 10 to 12: earlier the part would still be closed, later the hint would be late.
    const int32_t reached = ReachedBefore(*quest)[part->Condition];
    EXPECT_GE(reached, part->Param1) << part->Contents;
    EXPECT_LE(reached, part->Param1 + soon) << part->Contents;
  }
}

TEST(Quests, TeachSkillsInTheFirstWorldThatNothingBeforeThemTaught) {
  Player player;
  constexpr int32_t firstWorld = 10;
  std::set<int32_t> taught = SkillsTaughtEarly();
  for (auto& quest : MissionMaster::GetList()) {
    if (quest->Category != "Quest") continue;
    // The loop ends at the first quest that finds stage 10 cleared, so later rows aren't looked
    // at.
    if (ReachedBefore(*quest)["Stage"] >= firstWorld) break;
    // insert tells whether the skill was new, which also catches one that two quests teach.
    for (const int32_t skill : SkillsOf(quest->Reward))
      EXPECT_TRUE(taught.insert(skill).second) << "quest " << quest->MissionId << ", skill " << skill;
  }
}

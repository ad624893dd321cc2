#include <map>
#include <set>

#include "domain/Player.h"
#include "domain/data/mission/DataMission.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/E_Contents.h"
#include "master/mission/MissionMaster.h"

namespace {
/// How far everybody is who sees a quest, by the conditions that open parts of the game.
std::map<std::string, int32_t> ReachedBefore(const MissionMaster& quest) {
  std::map<std::string, int32_t> reached;
  for (auto& row : MissionMaster::GetList()) {
    if (row->Category != "Quest" || row->MissionId >= quest.MissionId) continue;
    if (row->MissionType == "StageClearTarget") reached["Stage"] = row->TargetValue;
    if (row->MissionType == "Ascend") reached["Ascend"] += row->TargetValue;
  }
  return reached;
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
    const int32_t reached = ReachedBefore(*quest)[part->Condition];
    EXPECT_GE(reached, part->Param1) << part->Contents;
    EXPECT_LE(reached, part->Param1 + soon) << part->Contents;
  }
}

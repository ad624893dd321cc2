/*
 * Checks when missions complete and expire, and how missions and event passes keep their progress
 * and claims. The rule tests build a mission from a row made on the spot and ask the model
 * directly, with no store involved. The later tests go through the use cases: a model is fetched,
 * changed and handed to Update, then fetched again to see what was kept. Rows and config values
 * are set before the models that depend on them are used.
 */
#include <gmock/gmock.h>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassRepository.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionRepository.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Calendar.h"
#include "master/growth/UnionLevelTableMaster.h"
#include "master/mission/EventPassMaster.h"

namespace {

// Builds a mission from a row that is in no master table. The callback runs after the common
// fields are set and before DataMission gets the row, so it can add to them or replace them.
// Without a creation time the stamp is that of a default DateTime.
Ref<UserMissionModel> MissionOf(const char* category, const char* type, int32_t target, DateTime created = {},
                                std::function<void(MissionMaster&)> more = {}) {
  auto row = New<MissionMaster>();
  row->Category = category, row->MissionType = type, row->TargetValue = target;
  if (more) more(*row);
  auto entity = New<UserMissionEntity>();
  entity->CreateTimeStamp = created.Ticks();
  return New<UserMissionModel>(entity, New<DataMission>(row));
}

DateTime InJanuary(int day, int hour, int minute) { return {2027, 1, day, hour, minute, 0, DateKind::Utc}; }

}  // namespace

TEST(Missions, CompleteByTheRuleOfTheirKind) {
  Player player;
  // All stages of world 1 plus five, which is stage 5 of world 2 counted from the very beginning.
  // The WorldClear rows need this total, since their progress is such a running stage number.
  int32_t fifthOfSecondWorld = DataWorld::GetStageTotalCount(1) + 5;
  struct Case {
    const char* type;
    int32_t target, current;
    bool isComplete;
  };
  // Kills complete at or above the target, ranks at or below it. Rank 7 is good enough for a
  // target of 10 and 11 isn't, while 0 means no rank yet and must not pass as the best one.
  for (auto [type, target, current, isComplete] : {Case{"MonsterKill", 10, 9, false},
                                                   {"MonsterKill", 10, 10, true},
                                                   {"RankStage", 10, 0, false},
                                                   {"RankDefence", 10, 7, true},
                                                   {"RankStage", 10, 10, true},
                                                   {"RankNoDieBoss", 10, 11, false},
                                                   {"WorldClear", 2, fifthOfSecondWorld - 1, false},
                                                   {"WorldClear", 2, fifthOfSecondWorld, true}}) {
    // Param is set for every row, but it is the WorldClear rows that show its effect: world 2 as
    // the target and stage 5 in it.
    auto mission = MissionOf("Challenge", type, target, {}, [](auto& row) { row.Param = 5; });
    mission->Set(current);
    EXPECT_EQ(mission->IsComplete(), isComplete) << type << " at " << current;
  }
}

TEST(Missions, TellNoMoreThanTheirTarget) {
  Player player;
  auto mission = MissionOf("Challenge", "MonsterKill", 115);
  for (auto [done, told] : {std::pair{114, "114/115"}, {1609, "115/115"}}) {
    mission->Set(done);
    EXPECT_EQ(mission->GetProgressText(), told);
  }
}

TEST(Missions, WaitForTheirCheckTime) {
  Player player;
  // Rank 1 would do for the target of 10, so it is the check time alone, twelve hours ahead, that
  // holds the mission back until a day has passed.
  auto mission = MissionOf("Period", "RankStage", 10, {},
                           [](auto& row) { row.CheckTime = DateTime::UtcNow().AddHours(12).UnixMs(); });
  mission->Set(1);
  EXPECT_FALSE(mission->IsComplete());
  player.SkipDays(1);
  EXPECT_TRUE(mission->IsComplete());
}

TEST(Missions, ExpireByTheirCategory) {
  Player player;
  struct Case {
    const char* category;
    DateTime created, now;
    bool isOver;
  };
  // The 4th and the 11th are Mondays; a newcomer's mission lasts a minute.
  for (auto [category, created, now, isOver] : {Case{"Daily", InJanuary(6, 23, 50), InJanuary(7, 0, 10), true},
                                                {"Daily", InJanuary(6, 0, 10), InJanuary(6, 23, 50), false},
                                                {"Weekly", InJanuary(10, 20, 0), InJanuary(11, 0, 0), true},
                                                {"Weekly", InJanuary(4, 8, 0), InJanuary(10, 23, 59), false},
                                                {"CreateTime", InJanuary(6, 8, 0), InJanuary(6, 8, 0), false},
                                                {"CreateTime", InJanuary(6, 8, 0), InJanuary(6, 8, 1), true},
                                                {"Quest", InJanuary(1, 0, 0), InJanuary(31, 0, 0), false}}) {
    // For CreateTime this is a number of seconds, whereas the rank mission above takes CheckTime
    // as a point in time in milliseconds.
    auto mission = MissionOf(category, "MonsterKill", 1, created, [](auto& row) { row.CheckTime = 60; });
    EXPECT_EQ(mission->IsTimeOver(now), isOver) << category << " at " << now.ToText();
  }

  // In this mode the start of the row counts too: the mission exists since the 6th but isn't ready
  // before the 7th.
  SetConfig("MissionCreateTimeMode", 1);
  auto early = MissionOf("CreateTime", "MonsterKill", 1, InJanuary(6, 8, 0), [](auto& row) {
    row.CheckTime = 60;
    row.Start = InJanuary(7, 0, 0).UnixMs();
  });
  EXPECT_FALSE(early->IsReady(InJanuary(6, 8, 0).UnixMs()));
}

TEST(Missions, ProgressSurvivesASecondAddAndOnlyAClaimMarksTheStore) {
  Player player;
  ReplaceRows<MissionMaster>(&MissionMaster::MissionId, R"([
      {"MissionId": 1, "Category": "Challenge", "Group": 1, "index": 1},
      {"MissionId": 2, "Category": "Daily", "Group": 1, "index": 2},
      {"MissionId": 3, "Category": "Challenge", "Group": 1, "index": 2}])");
  auto store = App::Repository()->Mission();
  auto missions = New<UserMissionUseCase>();
  // Adding 404 succeeds although no row has that id. Such a mission is left out of GetAll and
  // counts as over, as the end of the test shows.
  for (int32_t id : {1, 2, 3, 404}) EXPECT_TRUE(missions->Add(id));
  // Adding may have marked the store, so the mark is cleared to let the checks below see later
  // changes only.
  store->ClearUpdateDB();

  auto first = missions->GetModel(1);
  first->Add(7);
  missions->Update(first);
  EXPECT_FALSE(missions->Add(1));
  EXPECT_EQ(missions->GetModel(1)->Current(), 7);
  EXPECT_FALSE(store->NeedUpdateDB());

  first->Rewarded();
  missions->Update(first);
  EXPECT_TRUE(store->NeedUpdateDB());

  // Mission 2 is passed over because it is a daily one; the next must share category and group.
  // Nothing follows 3, so the result is null.
  EXPECT_EQ(missions->GetNext(first)->MissionId(), 3);
  EXPECT_FALSE(missions->GetNext(missions->GetModel(3)));
  EXPECT_EQ(missions->GetAll().Count(), 3);
  EXPECT_TRUE(missions->GetModel(404)->IsTimeOver(DateTime::UtcNow()));
}

TEST(EventPasses, EachStepOfEachTrackIsClaimedOnce) {
  Player player;
  auto passes = New<UserEventPassUseCase>();
  auto pass = passes->GetAll().First();
  EXPECT_EQ(passes->GetAll().Count(), EventPassMaster::GetList().Count());

  pass->Add(100);
  pass->Add(30);
  EXPECT_TRUE(pass->Reward(5, 1));
  // Asked before Update on purpose: the claim has to show in a second model at once, without
  // waiting for the store.
  EXPECT_TRUE(passes->GetModel(pass->Key())->IsRewarded(5, 1)) << "whoever has another model would claim it again";
  passes->Update(pass);

  pass = passes->GetModel(pass->Key());
  EXPECT_EQ(pass->Point(), 130);
  EXPECT_FALSE(pass->Reward(5, 1));
  EXPECT_TRUE(pass->Reward(5, 2));
  EXPECT_TRUE(pass->Reward(5, 0));

  EXPECT_FALSE(pass->IsHavePassItem(1));
  // Step 5 is claimed on all three tracks by now and can't count here. What waits is step 1 on
  // track 0; owning the first pass item adds the same step on track 1.
  EXPECT_EQ(pass->WaitingRewards().Count(), 1) << "the first step, which 100 points reach";
  New<UserItemUseCase>()->Add(pass->Data()->PassItemId(), 1);
  EXPECT_TRUE(pass->IsHavePassItem(1));
  EXPECT_FALSE(pass->IsHavePassItem(2));
  EXPECT_EQ(pass->WaitingRewards().Count(), 2);
  EXPECT_TRUE(pass->Reward(1, 0));
  EXPECT_EQ(pass->WaitingRewards().Count(), 1);
}

TEST(EventPasses, TheAscensionBonusRisesInHalvesWithEachArea) {
  Player player;
  SetConfig("EventPassAscendArea", 25);
  auto table = UnionLevelTableMaster::Get("EventPassAscendBonus");
  table->MaxLevel = 2, table->Min = 740, table->Max = 1499;
  // An area is 25 long, so 49 holds one whole area and 50 holds two. The table's values are
  // thousandths that are cut down to halves: 740 gives 0.5, and 1499 gives 1.0 and not 1.5.
  EXPECT_EQ(DataEventPass::GetAscendBonusRate(49), 0.5f);
  EXPECT_EQ(DataEventPass::GetAscendBonusRate(50), 1.0f);

  auto pass = EventPassMaster::GetList().Find([](auto& row) { return row->EventType == "Ascend"; });
  EXPECT_THAT(New<DataEventPass>(pass->Key)->InfoDesc(), testing::HasSubstr("Stage 3-5: points ×0.5"));
}

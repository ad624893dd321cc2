/*
 * Checks what an ascension pays, where it leads back to and in which order it is told, granted,
 * saved and shown, and then how newly opened contents are announced. Two logging windows stand in
 * for the real ones, so the tests compare plain text in the order of the calls. The contents tests
 * follow one path: initialize with a user, take a stamp of what is open, raise the level, then ask
 * for the messages, which cover the difference from the stamp.
 */
#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/ItemEnums.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/growth/UnionLevelTableMaster.h"
#include "master/text/Localize.h"

namespace {

/// Notes which reward windows the rules ask for, each by the number of its rewards.
struct RewardWindowLog : IRuleWindows {
  std::vector<std::string> Shown;
  // push_back returns void, so co_return may carry it: the entry is noted and the task ends
  // without a value.
  Task<> ShowReward(Ref<DataRewardItem>, std::string) override { co_return Shown.push_back("first"); }
  Task<> ShowReward(List<Ref<DataRewardItem>> rewards, std::string, bool) override {
    co_return Shown.push_back(Format("{0} others", rewards.Count()));
  }
  Task<> ShowRewardMulti(List<Ref<DataRewardItem>> rewards, std::string, bool) override {
    // The first reward speaks for the whole list, which must therefore not be empty and should
    // hold boxes of one kind.
    co_return Shown.push_back(Format("{0} of box {1}", rewards.Count(), rewards.First()->TreasureData()->TreasureId));
  }
};

/// Notes which parts of the game are presented as new.
struct OpeningLog : IRuleWindows {
  std::vector<std::string> Told;
  Task<> ShowOpened(std::string contents, std::string message, int32_t) override {
    EXPECT_EQ(message, Localize::Get("ContentsUnlockFormat" + contents));
    co_return Told.push_back(contents);
  }
};

// Each call makes a separate treasure, so boxes of a kind can be grouped by TreasureId but not by
// identity.
Ref<DataRewardItem> BoxOfKind(int32_t treasureId) {
  auto treasure = New<UserTreasureEntity>();
  treasure->TreasureId = treasureId;
  treasure->ItemType = int32_t(E_ItemType::Gem);
  treasure->ItemValue = 1;
  return New<DataRewardItem>(treasure, true);
}

}  // namespace

TEST(Ascension, EachStepPaysByTheLastRowSinceTheAscensionBefore) {
  Player player;
  SetConfig("AscendClearCheckCount", 5);
  // The row for the later stage comes first, so the right row can't be found by relying on table
  // order. Rates count in thousandths: 1500 pays one and a half times a stage's worth.
  ReplaceRows<AscendRewardMaster>(&AscendRewardMaster::id, R"([
      {"id": 1, "Stage": 20, "TreasureCount": 10, "AscendPointRate": 2000},
      {"id": 2, "Stage": 5, "TreasureCount": 1, "AscendPointRate": 1500}])");
  auto points = UnionLevelTableMaster::Get("AscendPoint");  // stage n is worth n
  // The line through 1 and 2 has to go on beyond MaxLevel, since the cases below need the worth of
  // stages up to 22.
  points->MaxLevel = 2, points->Min = 1, points->Max = 2, points->PowRate = 1;

  struct Case {
    int32_t last, current, treasures, points, next;
    std::pair<int32_t, int32_t> area;
  };
  // Steps lie five stages apart, counted from the last ascension: from 7 they are 12, 17 and 22.
  // The row of stage 5 lies before 7 and no longer counts, so 12 and 17 pay nothing, and 22 pays
  // 10 treasures and 22 * 2 = 44 points by the row of stage 20. The next reward stage is instead
  // the next multiple of five above the current stage, here 25, while the area runs from 22 to 27.
  for (auto& expected : {Case{0, 4, 0, 0, 5, {1, 5}},
                         {0, 12, 2, 8 + 15, 15, {10, 15}},       // 7.5 goes up to the even …
                         {0, 17, 3, 8 + 15 + 22, 20, {15, 20}},  // … and 22.5 down
                         {7, 23, 10, 44, 25, {22, 27}},
                         {23, 7, 0, 0, 10, {23, 28}}}) {  // a run that hasn't come as far as the one before
    auto ascension = New<AscendUseCase>(expected.current, expected.last);
    SCOPED_TRACE(expected.current);
    EXPECT_EQ(ascension->GetTreasureCount(), expected.treasures);
    EXPECT_EQ(ascension->GetAscendPoint(), expected.points);
    EXPECT_EQ(ascension->GetNextRewardStage(), expected.next);
    EXPECT_EQ(ascension->GetRewardArea(), expected.area);
  }
}

TEST(Ascension, LeadsBackToItsShareOfTheWay) {
  Player player;
  SetConfig("AscendBackStageRate", 0.2);
  // The share is rounded down but never below the first stage: 9 * 0.2 = 1.8 gives 1, and 4 * 0.2
  // = 0.8 gives 1 as well.
  for (auto [stage, back] : {std::pair{10, 2}, {9, 1}, {4, 1}}) {
    EXPECT_EQ(AscendUseCase::GetAscendStageData(1, stage)->CurrentStage(), back) << stage;
  }
}

TEST(Ascension, TellsTheBattleThenGrantsAndSaves) {
  Player player{{.session = true}};
  std::vector<std::pair<int32_t, int32_t>> heard;
  // The points are read while the event is being told, so a grant made beforehand would be heard
  // as 23 instead of 0.
  auto subscription = App::Session()->OnAscend().Subscribe(
      [&](int32_t stage) { heard.emplace_back(stage, player.User()->AscendPoint()); });

  player.Run(AscendUseCase::RewardProcess(12, {New<DataRewardItem>(E_ItemType::AscendPoint, 23)}, player.User(),
                                          player.Hero()));
  EXPECT_THAT(heard, testing::ElementsAre(std::pair(12, 0)));
  // Loading from the local store rather than asking the live user shows that the grant was also
  // saved.
  EXPECT_EQ(RepositoryStoreLocal::Load()->UserData->AscendPoint, 23);
}

TEST(Ascension, ShowsPointsThenEachKindOfBoxThenTheSumsOfTheRest) {
  Player player;
  auto windows = New<RewardWindowLog>();
  IRuleWindows::Set(windows);
  auto coins = New<DataRewardItem>(E_ItemType::Coin, 1), gems = New<DataRewardItem>(E_ItemType::Gem, 1);
  // The first reward gets a window of its own. Boxes follow by kind in order of first appearance,
  // so 3 comes before 2. The two coins and the gem left over are summed by item, which makes two
  // entries out of three.
  player.Run(AscendUseCase::ShowRewardAnimation({coins, BoxOfKind(3), coins, gems, BoxOfKind(2), BoxOfKind(3), coins}));
  EXPECT_THAT(windows->Shown, testing::ElementsAre("first", "2 of box 3", "1 of box 2", "2 others"));
}

TEST(Contents, WhatOpensAfterTheStampIsToldOnceAndItsStoryUntilItIsSeen) {
  struct StoryLog : IBattleProgress {
    int32_t Checks = 0;
    // The cast drops the counter's value, as a Task without a result can't return one.
    Task<> StoryCheck(bool) override { co_return void(++Checks); }
  };
  Player player{{.session = true}};
  ReplaceRows<ContentsControlMaster>(&ContentsControlMaster::Id, R"([
      {"Id": 1, "Contents": "Shop", "Condition": "UserLevel", "Param1": 1},
      {"Id": 2, "Contents": "Silent", "Condition": "UserLevel", "Param1": 2, "Story": "Tale", "StoryStamp": 7},
      {"Id": 4, "Contents": "Ascend", "Condition": "UserLevel", "Param1": 2},
      {"Id": 5, "Contents": "Dungeon_1", "Condition": "UserLevel", "Param1": 1},
      {"Id": 6, "Contents": "Dungeon_2", "Condition": "UserLevel", "Param1": 2},
      {"Id": 3, "Contents": "Raid", "Condition": "UserLevel", "Param1": 9, "Story": "Other", "StoryStamp": 8}])");
  auto stories = New<StoryLog>();
  IBattleProgress::Set(stories);
  auto openings = New<OpeningLog>();
  IRuleWindows::Set(openings);
  auto user = player.User();
  auto contents = New<ContentsControlManager>();
  contents->Initialize(user);
  EXPECT_TRUE(contents->IsUnlock(E_Contents::Shop));
  EXPECT_FALSE(contents->IsUnlock(E_Contents::Chat));
  EXPECT_FALSE(contents->GetStoryContents(user));

  // At level 1 Shop and Dungeon_1 are open and go into the stamp, so they are not told later.
  // Level 2 then opens Silent, Ascend and Dungeon_2, while Raid stays closed until 9.
  contents->StampForDiff();
  user->LevelUp();
  EXPECT_EQ(contents->GetDiffContents().Count(), 3);
  // The second round must find nothing left to tell. Silent counts in the difference but gets no
  // window, and the story is checked once over both rounds.
  for (int i = 0; i < 2; ++i) player.Run(contents->CheckUnlockMessage());
  EXPECT_THAT(openings->Told, testing::ElementsAre("Ascend", "Dungeon_2"));
  EXPECT_EQ(stories->Checks, 1);

  EXPECT_EQ(contents->GetStoryContents(user)->Master()->Story, "Tale");
  // The stamp number matches the row's StoryStamp; until the user holds it, the same story is
  // returned again.
  user->AddStoryStamp(7);
  EXPECT_FALSE(contents->GetStoryContents(user));
}

/// Nothing is open to a newcomer when the stamp is taken.
TEST(Contents, TheFirstOpeningOfAllIsTold) {
  Player player;
  ReplaceRows<ContentsControlMaster>(&ContentsControlMaster::Id, R"([
      {"Id": 1, "Contents": "Shop", "Condition": "UserLevel", "Param1": 2}])");
  auto openings = New<OpeningLog>();
  IRuleWindows::Set(openings);
  auto contents = New<ContentsControlManager>();
  auto user = player.User();
  contents->Initialize(user);
  // No stamp has been taken yet, so there is nothing to compare with and the opening passes in
  // silence.
  user->LevelUp();
  player.Run(contents->CheckUnlockMessage());
  EXPECT_THAT(openings->Told, testing::IsEmpty());

  user->Saved().Level = 1;
  // This stamp is empty because Shop is closed again at level 1. An empty stamp must still count
  // as taken, or the first opening would go untold.
  contents->StampForDiff();
  user->LevelUp();
  player.Run(contents->CheckUnlockMessage());
  EXPECT_THAT(openings->Told, testing::ElementsAre("Shop"));
}

TEST(Contents, WhatAGrantedLevelOpensIsTold) {
  Player player;
  ReplaceRows<ContentsControlMaster>(&ContentsControlMaster::Id, R"([
      {"Id": 1, "Contents": "Challenge", "Condition": "UserLevel", "Param1": 11}])");
  const auto session = player.OpenSession();
  auto openings = New<OpeningLog>();
  IRuleWindows::Set(openings);
  // The experience lifts the user past level 11 in one grant. The test takes no stamp itself, so
  // one must be in place within the session before the levels change.
  New<RewardUseCase>(player.User(), player.Hero())->Apply(New<DataRewardItem>(E_ItemType::UserExp, 1'000'000));
  player.Run(App::Session()->Contents()->CheckUnlockMessage());
  EXPECT_THAT(openings->Told, testing::Contains("Challenge"));
}

/*
 * Holds hand-made rows of the control table against DataContentsControl to find when content
 * counts as open, then checks the shipped table itself. The first three tests fill a row, build a
 * lock from it and a user, and ask IsUnlock or Message; the later ones walk
 * ContentsControlMaster::GetList() and compare its rows with texts, sprite names, config and each
 * other. Each test makes its player before it reads a table or builds a lock.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

TEST(ContentLock, OpensWhenItsCounterIsReached) {
  Player player;
  auto user = player.User();
  user->Saved().BestRecordWorld = 2;
  user->Saved().BestRecordStageIndex = 5;
  user->Saved().AscendCount = 7;
  user->Saved().LastQuestIndex = 30;
  user->Saved().Level = 9;
  auto row = New<ContentsControlMaster>();
  // Builds a new lock at each call from the one shared row, so whatever Condition, Contents or
  // IsLock was set last stays in force for the calls that follow.
  auto isOpen = [&](int32_t needed) {
    row->Param1 = needed;
    return New<DataContentsControl>(row, user)->IsUnlock();
  };
  // The saved counters differ (7, 30, 2, 9), so a condition that read another's counter would
  // fail: Ascend must open at 7 and stay shut at 8.
  for (auto [condition, counter] : {std::pair{"Stage", user->BestRecordStageTotal()},
                                    {"Ascend", 7},
                                    {"Quest", 30},
                                    {"World", 2},
                                    {"UserLevel", 9}}) {
    row->Condition = condition;
    EXPECT_TRUE(isOpen(counter)) << condition;
    EXPECT_FALSE(isOpen(counter + 1)) << condition;
  }
  row->Condition = "Stage";
  row->Contents = "Ascend";
  // AscendCount is still 7, and that opens the row although its Stage condition asks for 100.
  EXPECT_TRUE(isOpen(100)) << "who has ascended has points to spend";
  row->IsLock = 1;
  // A threshold of 0 is met by any counter, so only IsLock can keep this shut.
  EXPECT_FALSE(isOpen(0));
  row->IsLock = 0;
  row->Condition = "ComingSoon";
  EXPECT_FALSE(isOpen(0));
}

TEST(ContentLock, WaitsForItsDateAndSaysSo) {
  Player player;
  auto row = New<ContentsControlMaster>();
  row->Condition = "Ascend";
  row->StartDate = "2027/03/01 00:00:00";
  // This one lock is kept while the clock moves below, so it has to compare the time at each
  // question.
  auto lock = New<DataContentsControl>(row, player.User());
  std::string condition = Localize::GetWithArgs(E_Localize::ContentsLockFormatAscendCount, 0);
  EXPECT_EQ(lock->Contents(), E_Contents::Unknown);
  EXPECT_NE(lock->Message(), condition);
  // A brace left in the text would mean a placeholder was never filled.
  EXPECT_FALSE(lock->Message().contains('{'));

  // A date that cannot be read holds nothing back. The first lock still waits for the date it was
  // built with, although the row has changed.
  row->StartDate = "soon";
  EXPECT_TRUE(New<DataContentsControl>(row, player.User())->IsUnlock());

  player.SkipTo(DateTime(2027, 3, 1));
  // The start itself is still closed; the lock opens only once the clock is past it, here by one
  // second.
  EXPECT_FALSE(lock->IsUnlock());
  player.Skip(TimeSpan::FromSeconds(1));
  EXPECT_TRUE(lock->IsUnlock());
  EXPECT_EQ(lock->Message(), condition);
}

TEST(ContentLock, TheOperatorsSetTheLeaguesDayAndLetTestersIn) {
  OnlinePlayer player;
  auto row = New<ContentsControlMaster>();
  row->Condition = "Ascend";
  auto isOpen = [&](const char* contents, int32_t lock) {
    row->Contents = contents;
    row->IsLock = lock;
    return New<DataContentsControl>(row, player.User())->IsUnlock();
  };
  player.ChangeSettings([&](JsonValue& settings) {
    // LeagueOpen is in milliseconds and lies one hour ahead, so skipping a day passes it.
    JsonValue server = JsonValue::Members{{"ServerIndex", 1}, {"LeagueOpen", App::Ntp()->UnixTimeMs() + 3'600'000}};
    settings.Ensure("ServerLive").Ensure("Servers") = JsonValue::List{server};
    settings.Ensure("super_user").Ensure("Users") = JsonValue::List{player.Uid()};
  });
  EXPECT_FALSE(isOpen("League", 0));
  EXPECT_TRUE(isOpen("Raid", 0));
  // For a user listed under super_user a lock of 1 is lifted, even for the League before its hour;
  // a lock of 2 holds for them too.
  EXPECT_TRUE(isOpen("League", 1));
  EXPECT_FALSE(isOpen("Raid", 2));
  player.SkipDays(1);
  EXPECT_TRUE(isOpen("League", 0));
}

TEST(ContentLock, WhateverOpensHasASignForItsMessage) {
  Player player;
  List<std::string> signs;
  for (auto& sign : SpriteAtlas::Load("SpriteAtlas/ContentsIcon")->All()) signs.Add(sign->Name);
  for (auto& row : ContentsControlMaster::GetList()) {
    // "None" is the fallback for a missing text, so it marks content that opens without a message.
    const bool isSilent = row->IsLock != 0 || Localize::Get("ContentsUnlockFormat" + row->Contents, "None") == "None";
    EXPECT_TRUE(isSilent || signs.Contains(row->Contents)) << row->Contents;
  }
}

TEST(ContentLock, WhatHasNoNewsOfItsOwnOpensTogetherWithWhatTellsOfIt) {
  Player player;
  const auto isTold = [](auto& row) { return Localize::Get("ContentsUnlockFormat" + row->Contents, "None") != "None"; };
  const auto rows = ContentsControlMaster::GetList();
  for (auto& row : rows) {
    if (row->IsLock != 0 || row->Contents == "Unknown") continue;
    // A row with a text of its own finds itself here; a silent one needs another row with the same
    // Condition and Param1.
    EXPECT_TRUE(rows.Find([&](auto& other) {
      return isTold(other) && other->Condition == row->Condition && other->Param1 == row->Param1;
    })) << row->Contents;
  }
}

TEST(ContentLock, PassesAndContestsAreToldOfWhenTheirButtonsComeUp) {
  Player player;
  auto news = ContentsControlMaster::GetList().Find([](auto& row) { return row->Contents == "EventPass"; });
  // Ends the test on a missing row, since the next line reads through the pointer.
  ASSERT_TRUE(news && news->Condition == "Quest");
  EXPECT_EQ(news->Param1, GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex));
}

/// One without a stamp would be told before every battle, and keep all others from being told; one with another's
/// never.
TEST(ContentLock, EachStoryHasAStampOfItsOwn) {
  Player player;
  std::set<int32_t> stamps;
  for (auto& row : ContentsControlMaster::GetList()) {
    if (row->Story.empty()) continue;
    // The insertion reports false for a stamp already seen, which is how a duplicate fails.
    EXPECT_TRUE(row->StoryStamp > 0 && row->StoryStamp < int32_t(E_StoryStamp::FirstDefence) &&
                stamps.insert(row->StoryStamp).second)
        << "ContentsControlMaster " << row->Id;
  }
}

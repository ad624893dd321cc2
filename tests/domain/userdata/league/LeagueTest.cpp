/*
 * Plays the weekly league against a test server: teams are published, opponents drawn, battles
 * fought and rewards paid. A battle is first made known with SetReadyBattle and then closed with
 * SetPvpScoreAsync, which adds to the score of the week it began in. The score lives both in the
 * save and in the cloud, and many tests remove one of the two to see whether the other makes up
 * for it. Rewards for a past week come from CheckRewardPreviousWeek, which needs the server to
 * have ranked that week and must pay only once.
 */
#include <gtest/gtest.h>

#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/ranking/DB_PvpUserUseCase.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/DeviceManager.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/buff/UserBuffAdsEntity.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"
#include "engine/data/Json.h"
#include "platform/PlatformError.h"

namespace {
/// The calendar begins in the first week of 2027.
struct League : testing::Test {
  OnlinePlayer player;
  std::string myWeek = "1/pvp_score/year_2027/week_001/" + player.Uid();

  // A new use case for each call carries nothing over, so what a test sees must have gone through
  // the repository or the server.
  static Ref<UserPvpUseCase> Books() { return New<UserPvpUseCase>(); }
  // Starts from the player's own team and changes only its uid and power, so that the rest is
  // complete and valid.
  static Ref<DataPvpBattleEntityDTO> Team(const std::string& uid, int64_t power, int32_t rank = 1) {
    auto team = New<DataPvpBattleEntityDTO>();
    team->Data = Books()->GetMyPvpUserData();
    team->Data->uid = uid;
    team->Data->battle_rate = power;
    team->Rank = rank;
    return team;
  }
  Ref<DataPvpBattleEntity> Begin(const std::string& uid) {
    auto opponent = New<DataPvpBattleEntity>(Team(uid, 1));
    return player.Run(Books()->SetReadyBattle(Books()->GetModel(), opponent, 1)) ? opponent : nullptr;
  }
  // Returns whether the result counted and the score of the week after it.
  std::pair<bool, int32_t> Win(const Ref<DataPvpBattleEntity>& opponent, int32_t score) {
    return player.Run(Books()->SetPvpScoreAsync(opponent, PvpResult::Win, score));
  }
  Ref<DataPvpBattle> Opponents(int32_t count, int64_t power) {
    return player.Run(New<DB_PvpUserUseCase>()->GetPvpBattle(2027, 1, count, power));
  }
  static std::string Names(const DataPvpBattle& draw) {
    std::string names;
    for (auto& opponent : draw.Users) names += opponent->Data()->uid + " ";
    return names;
  }
  void LetServerRank() { player.Play(12); }
  static int64_t GemsOfBand(int32_t rewardId) { return New<DataRewardGroup>(rewardId)->Rewards()[0]->ItemValue(); }
};

/// A battle whose save reaches the device, but not the cloud.
struct CloudlessProgress : IBattleProgress {
  Task<bool> SaveRepository(bool, bool, bool) override {
    // The base class still does its saving, but its result is dropped and the caller is told that
    // the save failed.
    co_await IBattleProgress::SaveRepository(false, false, false);
    co_return false;
  }
};
}  // namespace

TEST_F(League, APublishedTeamFightsAnotherPlayerAsStrongAsItWas) {
  EXPECT_FALSE(Opponents(0, 1));
  auto published = Books()->GetMyPvpUserData();
  player.Run(Books()->SetPvpUserData());
  LetServerRank();
  EXPECT_TRUE(Opponents(0, 1)->Users.empty()) << "the player's own team";

  player.BecomeAnother("Bo");
  auto ann = Opponents(0, 1)->Users[0]->Data();
  EXPECT_EQ(ann->nick, "Ann");
  EXPECT_FALSE(ann->GetCharacterShadow());
  // An opponent has all advert buffs, running or not, and all that their heroes could give when grown.
  EXPECT_GT(App::Formula()->GetMyBattleRate(ann->GetCharacterMain()), published->battle_rate);
  // Each call builds the player anew, so edits to the published data show in the next result.
  auto strength = [&] { return App::Formula()->GetMyBattleRate(New<DataPlayerPVP>(published)->GetCharacterMain()); };
  auto& heroes = published->Characters[0]->HasCharacters;
  const int64_t full = strength();
  heroes.AddRange(heroes.Copy());
  EXPECT_EQ(strength(), full) << "copies of a hero, which older saves may hold, help once";
  published->BuffAds = {};
  heroes = {};
  EXPECT_EQ(strength(), published->battle_rate);

  // From a game with other tables.
  published->AscendUpgrades[0]->Id = published->AscendStatus[0]->Id = published->VarkelUpgrades[0]->Id = 99999;
  // An empty skill, a null and ids without table rows must not stop the team from being built. The
  // second character is the shadow.
  published->HaveSkills = {New<UserMainSkillEntity>(), nullptr};
  published->BuffAds = {New<UserBuffAdsEntity>()};
  published->Characters.Add(published->Characters[0]);
  EXPECT_TRUE(New<DataPlayerPVP>(published)->GetCharacterShadow());
}

TEST_F(League, OnlyThoseWhoHaveAscendedPublishByThemselvesAndOnlyNowAndThen) {
  player.ChangeSettings([](JsonValue& settings) {
    settings.Ensure("ServerLive") = JsonValue::Read(R"({"Servers":[{"ServerIndex":1,"AutoLeagueUpload":1}]})");
  });
  auto publishedHeroes = [&] {
    // What was published before is removed first, so a 0 means that this call has uploaded
    // nothing.
    player.Put("1/pvp_user", {});
    player.Run(Books()->AutoUpload());
    auto team = Json::Read<Ref<DataPlayerPVP::DTO>>(player.Get("1/pvp_user/" + player.Uid()).Write());
    return team ? New<DataPlayerPVP>(team)->Characters.Count() : 0;
  };
  EXPECT_EQ(publishedHeroes(), 0);
  New<UserAscendCharacterUseCase>()->Add(player.Hero(), {}, {});
  EXPECT_EQ(publishedHeroes(), 2);
  EXPECT_EQ(publishedHeroes(), 0);
  player.SkipDays(1);
  EXPECT_EQ(publishedHeroes(), 2);
}

TEST_F(League, OpponentsAreTheNearestAboveAndBelowAndStayUntilARefresh) {
  auto draw = New<DataPvpBattleDTO>();
  for (int32_t power = 80; power > 0; power -= 10) draw->Users.Add(Team(std::to_string(power), power, 100 - power));
  // The draw lies in the last week of 2026 while Opponents asks for the first of 2027, which has
  // none yet.
  player.Put("1/pvp_battle/year_2026/week_052/3", JsonValue::Read(Json::Write(*draw)));

  struct Case {
    int32_t count, power;
    const char* offered;
  };
  // Six are offered: the three nearest above, then the three nearest below. If one side runs
  // short, the other fills up, so at 20 only 10 lies below and 60 and 70 follow. A team of equal
  // power is not offered. The second case repeats the count 0, so it keeps the first choice
  // although the power is now 99.
  for (auto [count, power, offered] : {Case{0, 45, "50 60 70 40 30 20 "},
                                       {0, 99, "50 60 70 40 30 20 "},
                                       {1, 99, "80 70 60 50 40 30 "},
                                       {2, 5, "10 20 30 40 50 60 "},
                                       {3, 65, "70 80 60 50 40 30 "},
                                       {4, 20, "30 40 50 10 60 70 "}}) {
    auto kept = PvpSaveData::Load();
    kept->offered = {};
    kept->Save();
    EXPECT_EQ(Names(*Opponents(count, power)), offered);
  }
}

TEST_F(League, EachRefreshOffersOthersUntilAllHaveHadTheirTurn) {
  auto draw = New<DataPvpBattleDTO>();
  for (int32_t power = 1; power <= 15; ++power) draw->Users.Add(Team(std::to_string(power), power, power));
  player.Put("1/pvp_battle/year_2027/week_001/draw", JsonValue::Read(Json::Write(*draw)));
  // Fourteen of the fifteen can be offered, as 8 equals the player's power. Two refreshes use up
  // twelve; the third gives the remaining 15 and 1 and then starts over with 9. Asking again with
  // the same count changes nothing.
  for (auto [count, offered] :
       {std::pair(1, "9 10 11 7 6 5 "), {1, "9 10 11 7 6 5 "}, {2, "12 13 14 4 3 2 "}, {3, "15 1 9 10 11 7 "}}) {
    EXPECT_EQ(Names(*Opponents(count, 8)), offered);
  }
}

TEST_F(League, EachOpponentIsFoughtOnceARefreshAndCountsInTheWeekOfTheStart) {
  EXPECT_EQ(Win(Begin("a"), 300), std::pair(true, 300));
  EXPECT_FALSE(Begin("a"));
  // Begun but never finished, this battle becomes the one loss in the week's count below.
  EXPECT_TRUE(Begin("left midway"));
  auto model = Books()->GetModel();
  EXPECT_EQ(model->GetRefreshBattleRate(7), 7);
  model->AddWeekCount(2027, 1, 500);
  Books()->Update(model);
  EXPECT_EQ(Books()->GetModel()->GetRefreshBattleRate(7), 500);

  // One minute before the week ends on Sunday. The win arrives on Monday but still belongs to the
  // old week: 300 + 120 = 420, while the new week stays at 0.
  player.SkipTo(DateTime(2027, 1, 10, 23, 59));
  auto again = Begin("a"), stranger = New<DataPvpBattleEntity>(Team("never begun", 1));
  // It has a start time but never went through SetReadyBattle, so its win is refused.
  stranger->BattleStart(1, 1, again->Ts());
  player.SkipTo(DateTime(2027, 1, 11, 0, 1));
  EXPECT_EQ(Win(stranger, 50), std::pair(false, 0));
  EXPECT_EQ(Win(again, 120), std::pair(true, 420));

  player.Reload();
  auto week = Books()->GetModel()->GetPreviousMyScore()->cache();
  EXPECT_EQ(std::tuple(week->score(), week->win(), week->lose()), std::tuple(420, 2, 1));
  EXPECT_EQ(Books()->GetModel()->GetMyScore()->score(), 0);
  EXPECT_EQ(player.Get(myWeek + "/score").ToInteger(), 420);
}

TEST_F(League, AFailedReadDoesNotWipeTheWeek) {
  Win(Begin("a"), 300);
  player.StopServer();
  EXPECT_THROW(Begin("b"), PlatformError);
  EXPECT_EQ(Books()->GetModel()->GetMyScore()->score(), 300);
}

TEST_F(League, AServerThatWasRestoredLearnsOfTheBattlesThatItHasForgotten) {
  Win(Begin("a"), 300);
  const JsonValue copy = player.Get(myWeek);
  auto open = Begin("b");
  Win(Begin("c"), 50);
  Win(open, 20);
  player.Put(myWeek, copy);
  // The restored server knows only 300. The save adds the 50 and 20 that it lacks, and the new win
  // makes 470.
  EXPECT_EQ(Win(Begin("d"), 100), std::pair(true, 470));
  EXPECT_EQ(player.Get(myWeek + "/score").ToInteger(), 470);

  const int32_t before = player.Gems();
  player.Put(myWeek, {});
  player.SkipDays(7);
  for (int32_t run = 0; run < 2; ++run) {  // the first time the ranking lacks the player
    player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
    LetServerRank();
  }
  EXPECT_EQ(player.Gems() - before, GemsOfBand(421));
}

TEST_F(League, TheRankingHoldsTheBestHundredAndThePlayersOwnRow) {
  JsonValue::Members scores;
  for (int32_t i = 0; i < 120; ++i) scores.emplace_back(Format("p{0}", i), JsonValue::Members{{"score", 1000 - i}});
  player.Put("1/pvp_score/year_2027/week_001", scores);
  Win(Begin("a"), 5);
  LetServerRank();

  auto ranking = player.Run(New<DB_PvpScoreUseCase>()->GetPvpScoreTopRakingAsync());
  ASSERT_EQ(ranking->list.size(), 100u);
  // The list runs from the hundredth place up to the first.
  EXPECT_EQ(ranking->list.First()->Uid + ranking->list.Last()->Uid, "p99p0");
  EXPECT_EQ(ranking->myRank->Rank, 121);
}

TEST_F(League, TheRewardIsHadOnceHoweverItIsAskedFor) {
  player.OpenSession();
  // With a rival ahead the player comes second, which is another reward band than in the other
  // tests.
  player.Put("1/pvp_score/year_2027/week_001/best/score", 900);
  Win(Begin("a"), 30);
  player.SkipDays(7);
  LetServerRank();

  App::Repository()->PVP()->Set(nullptr);
  // Both checks run at the same time with an empty save, so neither can see the other's payment
  // there.
  player.Run(WhenAll(Books()->GetModel()->CheckRewardPreviousWeek(), Books()->GetModel()->CheckRewardPreviousWeek()));
  EXPECT_EQ(player.Gems(), GemsOfBand(422));
  EXPECT_EQ(player.Get(myWeek + "/rwd").ToInteger(), 1);

  App::Repository()->PVP()->Set(nullptr);  // only the cloud remembers
  player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
  player.SkipDays(7);  // a week without a battle
  player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
  EXPECT_EQ(player.Gems(), GemsOfBand(422));
}

TEST_F(League, AWeekThatWasFoughtOnAnotherDeviceStillPaysForItsLeaguesOnceItIsOver) {
  Win(Begin("a"), 60);
  const int32_t before = player.Gems();
  App::Repository()->PVP()->Set(nullptr);
  player.SkipDays(7);
  for (int32_t run = 0; run < 2; ++run) {  // the first time the ranking lacks the player
    player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
    LetServerRank();
  }
  // The 30 on top are for the leagues that 60 points reach; the emptied save has no note of them.
  EXPECT_EQ(player.Gems() - before, GemsOfBand(421) + 30);
}

TEST_F(League, AResultThatComesWeeksLaterPaysNoLeagueAgain) {
  Win(Begin("a"), 60);
  UserPvpUseCase::NoteResult(*Begin("b"), PvpResult::Win, 1);
  const std::string result = OpenClaim::Find(OpenClaim::LeagueResult);
  OpenClaim::Drop(OpenClaim::LeagueResult);  // as on another device, where the player goes on
  // Three weeks on, the save no longer keeps the first week. The late point must be added to the
  // cloud's 60 without paying for its leagues again.
  for (int32_t week = 0; week < 3; ++week) {
    player.SkipDays(7);
    Win(Begin("a"), 1);
  }
  const int32_t before = player.Gems();
  OpenClaim::Note(OpenClaim::LeagueResult, result);
  EXPECT_TRUE(player.Run(Books()->CatchUpAsync(2027, 4)));
  EXPECT_EQ(player.Get(myWeek + "/score").ToInteger(), 61);
  EXPECT_EQ(player.Gems(), before);
}

TEST_F(League, TheCloudMarksNoRewardThatItsSaveLacks) {
  Win(Begin("a"), 30);
  player.SkipDays(7);
  LetServerRank();
  IBattleProgress::Set(New<CloudlessProgress>());
  for (int32_t run = 0; run < 2; ++run) {
    player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
    player.Reload();
    EXPECT_EQ(player.Gems(), GemsOfBand(421));
  }
  EXPECT_EQ(player.Get(myWeek + "/rwd").ToInteger(), 0);
  // The replacement is set for the whole process and would otherwise outlast this test.
  IBattleProgress::Set(nullptr);
}

TEST_F(League, ARewardIsHadWithWhicheverSaveThePlayerGoesOn) {
  Win(Begin("a"), 30);
  player.SkipDays(7);
  LetServerRank();
  for (const bool hasScore : {true, false}) {
    // Going through JSON makes a separate copy of the save from before the payment. The second
    // round has no league save at all.
    auto chosen = hasScore ? Json::Read<Ref<UserPvpEntity>>(Json::Write(App::Repository()->PVP()->Get())) : nullptr;
    const int32_t before = player.Gems();
    player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
    EXPECT_EQ(player.Gems() - before, hasScore ? GemsOfBand(421) : 0);
    // Notes in the chosen save what the other one was already paid. The gems are not swapped along
    // with it, so the payment comes on top of the first: twice the band in the first round, once
    // in the second.
    UserPvpUseCase::OweRewards(chosen, App::Repository()->PVP()->Get());
    App::Repository()->PVP()->Set(chosen);
    for (int32_t run = 0; run < 2; ++run) player.Run(Books()->GetModel()->CheckRewardPreviousWeek());
    EXPECT_EQ(player.Gems() - before, GemsOfBand(421) * (hasScore ? 2 : 1));
  }
}

TEST_F(League, ARewardThatIsKnownOnlyAfterALoginElsewhereIsLeftToThat) {
  Win(Begin("a"), 60);
  const int32_t before = player.Gems();
  App::Repository()->PVP()->Set(nullptr);
  player.SkipDays(7);
  LetServerRank();
  App::Device()->Initialize(player.Db());
  // The check is asked for before ReleaseEvent and run to its end after it, so it must neither pay
  // nor mark the week by then.
  auto reward = Books()->GetModel()->CheckRewardPreviousWeek();
  App::Device()->ReleaseEvent();
  player.Run(reward);
  player.Run(Books()->CatchUpAsync(2027, 1));
  EXPECT_EQ(player.Gems(), before);
  EXPECT_EQ(player.Get(myWeek + "/rwd").ToInteger(), 0);
}

TEST_F(League, TheSaveKeepsThreeWeeks) {
  auto model = Books()->GetModel();
  // Together with the last week of 2026 this makes five. Nine weeks later it is week 10, and only
  // 10, 9 and 8 are left, newest first.
  for (int32_t week : {10, 9, 8, 7}) model->SetMyScore(2027, week, New<DataPVPScore::DTO>());
  model->SetMyScore(2026, 52, New<DataPVPScore::DTO>());
  Books()->Update(model);
  EXPECT_EQ(Books()->GetModel()->ToEntity()->MyScores.size(), 5u);
  player.SkipDays(9 * 7);
  auto kept = Books()->GetModel()->ToEntity()->MyScores;
  EXPECT_EQ(std::pair(kept.Count(), kept.Last()->week), std::pair(3, 8));
}

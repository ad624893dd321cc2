/*
 * Checks timed benefits: monthly passes with daily rewards, bonuses and a higher energy cap, and
 * advert buffs that run out and gain levels. The tests move the player's clock, then ask use
 * cases, which are created anew for each call, so what must last has to go through Update into the
 * repository. The energy tests grant passes through the reward use case and then close, reload and
 * open the session, because the cap and the points must come out right at each of these stages.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/Player.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/data/shop/DataMonthlyFee.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserBuffAdsRepository.h"
#include "domain/userdata/buff/UserBuffAdsUseCase.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeRepository.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ItemEnums.h"
#include "master/shop/BuffAdsMaster.h"

namespace {
// A fresh use case for each call keeps nothing between steps, so the tests see only what was
// stored.
Ref<UserMonthlyFeeUseCase> Passes() { return New<UserMonthlyFeeUseCase>(); }
Ref<UserBuffAdsUseCase> AdvertBuffs() { return New<UserBuffAdsUseCase>(); }
}  // namespace

TEST(MonthlyPass, GivesOneRewardForEachCalendarDayOfItsTerm) {
  Player player;
  player.SkipTo(DateTime(2027, 1, 10, 23));
  Passes()->Add(1);
  ASSERT_EQ(Passes()->GetModel(1)->Day(), 30);

  // Rewards follow calendar days, not spans of 24 hours: one is due at 23:59 and another at
  // midnight. The 14th brings those of the 12th, 13th and 14th. The term touches 31 dates, but
  // only 30 rewards exist, so the last row gets 30 - 5 = 25 and not 26.
  for (auto [time, due] : {std::pair{DateTime(2027, 1, 10, 23, 59), 1},
                           {DateTime(2027, 1, 11), 1},
                           {DateTime(2027, 1, 14), 3},
                           {DateTime(2027, 2, 9, 22), 25}}) {
    player.SkipTo(time);
    auto pass = Passes()->GetModel(1);
    int32_t taken = 0;
    // The bound of 99 ends the loop if a stamp should fail to use up a reward.
    for (; pass->IsDailyReward(time) && taken < 99; ++taken) pass->AddRewardStamp(time.UnixMs());
    Passes()->Update(pass);
    EXPECT_EQ(taken, due) << time.ToText();
    EXPECT_TRUE(pass->IsActive());
  }
  EXPECT_TRUE(Passes()->GetModel(1)->IsUsed());
  // The pass ends 30 days to the hour after its purchase, and that moment itself is already
  // outside the term.
  player.SkipTo(DateTime(2027, 2, 9, 23));
  EXPECT_TRUE(Passes()->GetAll().empty());
  EXPECT_TRUE(Passes()->GetAccountSkills().empty());
}

TEST(MonthlyPass, BoughtByAClockThatWasAheadItGivesOneRewardADay) {
  Player player;
  Passes()->Add(1);
  // The start now lies 60 days in the future, as if the clock had since been set right. This field
  // holds ticks, while reward stamps are in milliseconds.
  App::Repository()->MonthlyFee()->GetById(1)->CreateTimeStamp = App::Ntp()->UtcNow().AddDays(60).Ticks();
  auto pass = Passes()->GetModel(1);
  for (int32_t day = 0; day < 3; ++day, player.SkipDays(1)) {
    EXPECT_TRUE(pass->IsDailyReward(App::Ntp()->UtcNow()));
    pass->AddRewardStamp(App::Ntp()->UnixTimeMs());
    EXPECT_FALSE(pass->IsDailyReward(App::Ntp()->UtcNow()));
  }
}

TEST(MonthlyPass, OneThatIsGivenWhileAnotherRunsTakesNothingFromThat) {
  Player player{{.session = true}};
  const auto get = [&] { New<RewardUseCase>(player.User(), player.Hero())->Apply(E_ItemType::MonthlyFee, 1, 1); };
  get();
  int32_t claimed = 0, withBonuses = 0;
  for (int32_t day = 0; day < 70; ++day, player.SkipDays(1)) {
    // The second pass arrives with 20 days of the first still to run. Were both to run side by
    // side, bonuses would end after day 39; 60 days of them mean that the second adds its full
    // term.
    if (day == 10) get();
    for (auto pass = Passes()->GetModel(1); pass->IsActive() && pass->IsDailyReward(App::Ntp()->UtcNow()); ++claimed) {
      pass->AddRewardStamp(App::Ntp()->UnixTimeMs());
      Passes()->Update(pass);
    }
    withBonuses += !Passes()->GetAccountSkills().empty();
  }
  EXPECT_EQ(claimed, 60);
  EXPECT_EQ(withBonuses, 60);
}

TEST(MonthlyPass, SeveralOfOneKindGiveTheirBonusesOnce) {
  Player player;
  const uint32_t first = Passes()->Add(1);
  uint32_t other = Passes()->Add(2);
  player.SkipDays(1);
  uint32_t again = Passes()->Add(1);

  auto running = Passes()->GetAll();
  ASSERT_EQ(running.size(), 2u);
  // GetAll gives one pass for each kind, the newer one where two run, while GetModel still returns
  // the first. Bonuses are therefore counted once per kind.
  EXPECT_EQ(std::pair(running[0]->Uid(), running[1]->Uid()), std::pair(again, other));
  EXPECT_EQ(Passes()->GetModel(1)->Uid(), first);
  EXPECT_EQ(Passes()->GetAccountSkills().size(),
            New<DataMonthlyFee>(1)->Skills().size() + New<DataMonthlyFee>(2)->Skills().size());

  EXPECT_TRUE(Passes()->Remove(running[1]));
  EXPECT_FALSE(Passes()->Remove(running[1]));
  auto last = New<UserMonthlyFeeEntity>();
  // With this uid present, counting on from the highest would reach the end of the 32-bit range.
  // Add must instead return a free number, here the one that Remove has just released.
  last->Uid = UINT32_MAX - 1;
  Passes()->Set(last);
  EXPECT_EQ(Passes()->Add(2), other);
}

/// It raises the cap. What has come under it until its end is the player's.
TEST(MonthlyPass, ItsEnergyStaysWhenItEndsAndIsThereBeforeTheFirstBattle) {
  Player player{{.session = true}};
  const int32_t plain = PlaySession::CurrentEnergy()->MaxPoint();
  New<RewardUseCase>(player.User(), player.Hero())->Apply(E_ItemType::MonthlyFee, 1, 1);
  const int32_t raised = PlaySession::CurrentEnergy()->MaxPoint();
  ASSERT_GT(raised, plain);
  player.SkipDays(1);
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), raised);

  player.CloseSession();
  player.Reload();
  // No session is open yet, but the cap of the running pass must already apply. The 5 points go on
  // top of a full store and are not cut off.
  New<RewardUseCase>(player.User(), player.Hero())->Apply(E_ItemType::Energy, 0, 5);  // of a purchase left open
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), raised + 5);
  // This leaves raised - 5, so the points have to recover once more under the higher cap before
  // the pass ends.
  PlaySession::CurrentEnergy()->UsePoint(10);
  New<UserRecoveryUseCase>()->Update(PlaySession::CurrentEnergy());

  player.OpenSession();
  // With the day skipped earlier this makes 30 days, the end of the pass. The cap falls back to
  // plain, but the points gained under it remain, also after a reload.
  player.SkipDays(29);
  player.OpenSession();
  EXPECT_EQ(PlaySession::CurrentEnergy()->MaxPoint(), plain);
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), raised);
  player.Reload();
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), raised);
}

TEST(MonthlyPass, ItsEnergyStaysWhenItEndsWhileTheGameIsClosed) {
  Player player{{.session = true}};
  const int32_t plain = PlaySession::CurrentEnergy()->MaxPoint();
  New<RewardUseCase>(player.User(), player.Hero())->Apply(E_ItemType::MonthlyFee, 1, 1);
  auto energy = PlaySession::CurrentEnergy();
  const int32_t raised = energy->MaxPoint();
  // Leaves exactly one point, so nearly the whole store has to be recovered while the game is
  // closed.
  ASSERT_TRUE(energy->UsePoint(energy->GetPointByTimeElapsed() - 1));
  New<UserRecoveryUseCase>()->Update(energy);

  player.CloseSession();
  player.Reload();
  player.SkipDays(31);
  player.Reload();
  // The pass ended a day before this reload. Recovery up to its end still counts against the
  // higher cap, and this must hold before a session is opened.
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), raised);
  player.OpenSession();
  EXPECT_EQ(PlaySession::CurrentEnergy()->MaxPoint(), plain);
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), raised);

  ASSERT_TRUE(PlaySession::CurrentEnergy()->UsePoint(raised - 1));
  New<UserRecoveryUseCase>()->Update(PlaySession::CurrentEnergy());
  player.SkipDays(1);
  player.Reload();
  EXPECT_EQ(PlaySession::CurrentEnergy()->GetPointByTimeElapsed(), plain) << "it brings nothing after its end";
}

TEST(AdvertBuff, RunsOutByTheClockOrByPlayTime) {
  Player player;
  auto& mode = GlobalConfigMaster::Get("BuffTimeCheckSystem")->ValueInt;
  // Mode 0 measures by the clock. The old setting is kept and put back at the end, because the
  // configuration row is shared with other code.
  int32_t configured = std::exchange(mode, 0), seconds = BuffAdsMaster::Get(1)->Time;
  auto buff = AdvertBuffs()->GetModel(1);
  EXPECT_FALSE(buff->IsActive());
  buff->Activate(App::Ntp()->UnixTime() - 100);
  // The second activation restarts the term from the later moment. Had the first one stayed, the
  // buff would end 100 seconds too early for the loop below.
  buff->Activate(App::Ntp()->UnixTime());
  AdvertBuffs()->Update(buff);

  // After exactly its length the buff is still active with 0 seconds left, and one second later it
  // is over. The remaining time does not go below 0.
  for (auto [skipped, isActive] : {std::pair{seconds, true}, {1, false}}) {
    player.Skip(TimeSpan::FromSeconds(skipped));
    buff->AddSec();
    EXPECT_EQ(buff->IsActive(), isActive);
    EXPECT_EQ(buff->GetRemainTime(App::Ntp()->UnixTime()), 0);
  }

  mode = 1;
  // Mode 1 counts calls of AddSec instead. The model is fetched again as it was stored right after
  // activation, so its full play time is left although the clock has passed its end.
  buff = AdvertBuffs()->GetModel(1);
  int32_t played = 0;
  for (; buff->IsActive() && played <= seconds; ++played) buff->AddSec();
  EXPECT_EQ(played, seconds);
  mode = configured;
}

TEST(AdvertBuff, LevelsOneAtATimeAndKeepsSpareExperience) {
  Player player;
  auto buff = AdvertBuffs()->GetModel(1);
  std::string firstEffect = buff->Data()->Desc();
  buff->AddExp(buff->Data()->NeedExp() - 1);
  EXPECT_FALSE(buff->LevelUp());
  // The total is now NeedExp + 3, so the level takes its price and 3 points carry over to level 2.
  buff->AddExp(4);
  EXPECT_TRUE(buff->LevelUp());
  EXPECT_EQ(std::pair(buff->Level(), buff->Exp()), std::pair(2, 3));
  EXPECT_NE(buff->Data()->Desc(), firstEffect);

  buff->AddExp(1'000'000'000);
  // Each call gains at most one level, so many calls are needed to use up the points, and further
  // ones at the highest level change nothing.
  for (int32_t i = 0; i < 1000; ++i) buff->LevelUp();
  EXPECT_EQ(buff->Level(), BuffAdsMaster::Get(1)->MaxLevel);
}

TEST(PassesAndBuffs, ThoseThatTheTablesLackStayInTheSave) {
  Player player;
  // No table row has the id 999. It yields no model, but its record has to survive saving and
  // reloading, or the player would lose what was stored.
  Passes()->Add(999);
  Passes()->Add(1);
  EXPECT_FALSE(AdvertBuffs()->GetModel(999));
  New<RepositoryStoreLocal>()->UpdateWithSave();
  player.Reload();

  EXPECT_FALSE(Passes()->GetModel(999));
  EXPECT_EQ(Passes()->GetAll().size(), 1u);
  EXPECT_EQ(AdvertBuffs()->GetAll().size(), BuffAdsMaster::GetList().size());
  EXPECT_TRUE(App::Repository()->MonthlyFee()->GetById(999));
  EXPECT_TRUE(App::Repository()->BuffAds()->Get(999));
}

/*
 * Plays the events that earn event pass points and checks the totals, for a table of pass types
 * and then for the last step, the end date, shown ascension tokens and boss drops. BeginPass comes
 * first in each test: it initialises the passes, moves the clock into the period and starts them.
 * Totals are read from the live model or from the stored entity, and the battle events need a save
 * before the store is read.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/EventPassHandler.h"
#include "battle/missions/EventPassManager.h"
#include "battle/missions/MissionField.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserEventPassEntity.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassRepository.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Calendar.h"
#include "engine/core/TimeSpan.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"

namespace {
/// Moves the calendar into the period of the game's first pass of this type.
Ref<EventPassHandler> BeginPass(MissionField& field, E_EventPassType type) {
  auto& passes = *field->EventPassManager();
  field.Run(passes.InitializeAsync(&field.Battle(), field.User()));
  auto pass = passes.GetByEventType(type).First();
  const int64_t wait = pass->Model()->Data()->Start() - App::Ntp()->UnixTimeMs();
  // The division drops the odd milliseconds and the extra minute makes up for them: a wait of
  // 90,500 ms skips 90 + 60 = 150 seconds. A pass that has begun already leaves the clock alone.
  if (wait > 0) Calendar::Skip(TimeSpan::FromSeconds(wait / 1000 + 60));
  passes.Start();
  // Must change nothing. If it subscribed again, a fusion of 3 would earn 6.
  passes.Start();
  return pass;
}

// MonsterKill expects 2 from this round, because the boss counts as a monster as well as the
// slime.
void DoAllThatPassesCount(MissionField& field) {
  field->SendAscend(10);
  field.KillSlime();
  field.KillBoss();
  field->SendBattleClear();
  field->SendEquipFusion(3);
  field.User()->LevelUp();
}
}  // namespace

TEST(EventPasses, EachKindEarnsForItsOwnEventsAndTheBossRushOnlyForKills) {
  using enum E_EventPassType;
  struct Case {
    E_EventPassType Type;
    bool IsRush;
    int64_t Points;
  };
  for (auto [type, isRush, points] : {Case{Ascend, false, 10},
                                      {MonsterKill, false, 2},
                                      {MonsterKill, true, 2},
                                      {StageClear, false, 10},
                                      {StageClear, true, 0},
                                      {Fusion, false, 3},
                                      {BossKill, false, 1},
                                      {BossKill, true, 0},
                                      {UserLevel, false, 2},
                                      {StageTarget, false, 1},
                                      {StageTarget, true, 0}}) {
    SCOPED_TRACE(ToText(type));
    MissionField field{
        {.boss = true, .waves = false, .prepare = [&](SceneParam& param) { param.IsBossRushMode = isRush; }}};
    auto pass = BeginPass(field, type);
    DoAllThatPassesCount(field);
    field->SaveRepositoryWithoutServer();
    EXPECT_EQ(App::Repository()->EventPass()->Get(pass->Model()->Key())->Point, points);
  }
}

TEST(EventPasses, APassEarnsNothingBeyondItsLastStepOrItsEnd) {
  MissionField field;
  // The LL matters: 28 days are 2,419,200,000 ms, more than a 32-bit int holds.
  for (auto& row : EventPassMaster::GetList()) row->End = App::Ntp()->UnixTimeMs() + 28LL * 86'400'000;
  auto pass = BeginPass(field, E_EventPassType::Fusion);
  const int32_t last = int32_t(pass->Model()->Data()->RewardMasters().Last()->NeedPoint);
  // With a last step at 100 the points run 99, 104, 104: the fusion that crosses the step counts
  // in full, the one after it not at all.
  for (int32_t count : {last - 1, 5, 5}) field->SendEquipFusion(count);
  EXPECT_EQ(pass->Model()->Point(), last + 4);
  // Back below the last step, so that the zero at the end can only come from the pass being over.
  pass->Model()->Set(0);
  Calendar::Skip(TimeSpan::FromDays(28));
  field->SendEquipFusion(1);
  EXPECT_EQ(pass->Model()->Point(), 0);
}

TEST(EventPasses, TheAscensionThatReachesTheLastStepShowsItsTokensAndTheNextNone) {
  MissionField field;
  auto pass = BeginPass(field, E_EventPassType::Ascend);
  const int32_t last = int32_t(pass->Model()->Data()->RewardMasters().Last()->NeedPoint);
  for (auto [points, shown] : {std::pair{last - 1, 10}, {last, 0}}) {
    pass->Model()->Set(points);
    // BeginPass initialises the passes anew, so the points have to be in the repository before it
    // runs.
    pass->UpdateRepository();
    pass = BeginPass(field, E_EventPassType::Ascend);  // as each battle does
    field->SendAscend(10);
    int64_t tokens = 0;
    for (auto& item : field->EventPassManager()->GetAscendEventItems()) tokens += item->ItemValue();
    EXPECT_EQ(tokens, shown) << points;
  }
}

TEST(EventPasses, BossesDropTheTokensThatBecomePoints) {
  MissionField field{{.boss = true, .waves = false}};
  auto pass = BeginPass(field, E_EventPassType::BossDrop);
  int32_t tokens = 0;
  auto listening = field.Drops().OnGetTreasure().Subscribe([&](const Ref<UserTreasureEntity>& treasure) {
    // Adds one for each treasure that is the pass's event item, whatever its amount.
    tokens += New<DataRewardItem>(treasure, false)->ItemId() == pass->Model()->Data()->EventItemId();
  });
  field.KillSlime();
  field.Play(5);
  EXPECT_EQ(tokens, 0);
  field.KillBoss();
  field.Play(5);
  EXPECT_TRUE(1 <= tokens && tokens <= 3) << tokens;

  // The tokens picked up above have earned nothing by themselves: the stored total is exactly the
  // 4 applied here.
  New<RewardUseCase>(field.User(), PlaySession::CurrentHero())
      ->Apply(E_ItemType::Item, pass->Model()->Data()->EventItemId(), 4);
  EXPECT_EQ(App::Repository()->EventPass()->Get(pass->Model()->Key())->Point, 4);
}

/*
 * Plays the end of a league battle as one sequence. The bar is first set to the score from before
 * the battle, then the clip runs, the two totals count up, the bar climbs, and the rewards for new
 * leagues show one by one. Each of these steps is awaited, so the wait for dismissal begins only
 * after the last reward.
 */
#include "ui/modes/league/LeagueResultPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/result/ResultPanel.h"

Task<> LeagueResultPanel::InitializeAsync(LeagueOutcome outcome) {
  const PvpScore& score = outcome.Score;
  // With a WeekScore of 1200 and a Total of 200 the bar starts at 1000, and the tween further down
  // takes it to 1200.
  const int32_t weekBefore = outcome.WeekScore - score.Total;
  GetNode().SetActive(true);
  BackKey::Register(_button);  // at once, so that the key never reaches the battle
  _animation->Pause();
  _animation->SetNormalizedTime(0);
  co_await _leagueProgressView->InitializeAsync(weekBefore);
  UIExtension::Set(_baseScore, score.Base);
  // Without the max, a battle with no enemy kills would divide by zero. 3 kills to 0 show as 300,
  // 3 to 4 as 75.
  UIExtension::Set(_myKill, E_Localize::PVP_KILL_GAP_FORMANT, outcome.Kills, outcome.EnemyKills,
                   float(outcome.Kills) / float(std::max(1, outcome.EnemyKills)) * 100);
  UIExtension::Set(_killGapBonus, score.KillBonus);
  UIExtension::Set(_battleRateBonus, score.BattleRateBonus);
  // Both lines stay invisible until CountUpAsync fades each of them in.
  _scoreRoot->SetAlpha(0);
  _totalScoreRoot->SetAlpha(0);
  _winTitleRoot->SetActive(outcome.IsWin);
  _loseTitleRoot->SetActive(!outcome.IsWin);

  App::Sound()->PlaySe(outcome.IsWin ? "se_win" : "se_lose");
  co_await _animation->PlayAsync();
  co_await CountUpAsync(_scoreRoot, _score, score.Total, 0.5f);
  co_await CountUpAsync(_totalScoreRoot, _totalScore, outcome.WeekScore, 1);
  // Goes through the scores in between, so UpdateProgress can change the league on the way and not
  // just at the end.
  co_await Tween::To(
      this, [=] { return weekBefore; }, double(outcome.WeekScore), 1,
      [this](double shown) { _leagueProgressView->UpdateProgress(int32_t(shown)); })
      .On(Clock::Real);
  for (auto& reward : outcome.LeagueUp) {
    co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), reward,
                                                  Localize::Get(E_Localize::RewardTitleLeagueUp));
  }

  co_await ResultPanel::DismissedBy(_button);
}

Task<> LeagueResultPanel::CountUpAsync(Handle<CanvasGroup> line, Handle<Text> number, int32_t value, float seconds) {
  UIExtension::Set(number, "");
  co_await FadeTo(line, 1, 0.1f).On(Clock::Real);
  // The product is taken in double because a float can't hold every whole number above 16,777,216.
  // The fraction is cut off: half of 301 shows as 150.
  co_await Tween(this, seconds, [=](float share) {
    UIExtension::Set(number, int32_t(double(share) * value));
  }).On(Clock::Real);
}

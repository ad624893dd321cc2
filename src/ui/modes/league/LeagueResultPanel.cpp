#include "ui/modes/league/LeagueResultPanel.h"

#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/main/PanelManager.h"

List<Ref<DataRewardItem>> LeagueResultPanel::GrantLeagueUp(int32_t scoreBefore, int32_t score) {
  auto league = LeagueProgressView::GetLeagueByScore(scoreBefore);
  if (!league || score < league->NextLeague) return {};
  auto group = New<DataRewardGroup>(league->RewardId);
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->ApplyAndSave(group);
  New<UserLogUseCase>()->GetItem(E_LogEvent::LeagueUp, group->Rewards(), {league->Grade + 1});
  return group->Rewards();
}

Task<> LeagueResultPanel::InitializeAsync(bool isWin, int32_t preTotalScore, int32_t totalScore, int32_t score,
                                          int32_t baseScore, int32_t myKill, int32_t enemyKill, int32_t killGapBonus,
                                          int32_t battleRateBonus) {
  const auto rewards = GrantLeagueUp(preTotalScore, totalScore);  // at once, and so in one save with the score

  GetNode().SetActive(true);
  _animation->Pause();
  _animation->SetNormalizedTime(0);
  co_await _leagueProgressView->InitializeAsync(preTotalScore);
  UIExtension::Set(_baseScore, baseScore);
  UIExtension::Set(_myKill, E_Localize::PVP_KILL_GAP_FORMANT, myKill, enemyKill,
                   float(myKill) / float(std::max(1, enemyKill)) * 100);
  UIExtension::Set(_killGapBonus, killGapBonus);
  UIExtension::Set(_battleRateBonus, battleRateBonus);
  _scoreRoot->SetAlpha(0);
  _totalScoreRoot->SetAlpha(0);
  _winTitleRoot->SetActive(isWin);
  _loseTitleRoot->SetActive(!isWin);

  co_await _animation->PlayAsync();
  co_await CountUpAsync(_scoreRoot, _score, score, 0.5f);
  co_await CountUpAsync(_totalScoreRoot, _totalScore, totalScore, 1);
  co_await Tween::To(
      this, [=] { return preTotalScore; }, double(totalScore), 1,
      [this](double shown) { _leagueProgressView->UpdateProgress(int32_t(shown)); })
      .On(Clock::Real);
  for (auto& reward : rewards) {
    co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), reward,
                                                  Localize::Get(E_Localize::RewardTitleLeagueUp));
  }

  ButtonExtensionForAndroidBackButton::SetAndroidBackButton(_button);
  co_await ButtonClickEventHelper::OnClickEvent(_button, "se_close").First();
}

Task<> LeagueResultPanel::CountUpAsync(Handle<CanvasGroup> line, Handle<Text> number, int32_t value, float seconds) {
  UIExtension::Set(number, "");
  co_await FadeTo(line, 1, 0.1f).On(Clock::Real);
  co_await Tween(this, seconds, [=](float share) {
    UIExtension::Set(number, int32_t(double(share) * value));
  }).On(Clock::Real);
}

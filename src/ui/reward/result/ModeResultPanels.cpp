/*
 * Shows the results of the two modes that are played for a score. Each `InitializeAsync` hands its
 * score and format to `ShowScoreAsync`, which fills the rewards, plays the clip, counts up and
 * opens the chests. Then come the notice of a new level, if there is one, and a wait for dismissal
 * without a countdown.
 */
#include "ui/reward/result/ModeResultPanels.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "engine/core/Format.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/RewardIconView.h"

Task<> ScoreResultPanel::ShowScoreAsync(int64_t score, std::string format, Rewards rewardItems) {
  Begin();
  UIExtension::Set(_score, 0);
  Cells cells = co_await FillAsync(_rewardRoot, _rewardTemplate, rewardItems);
  // `FillAsync` hides the block when there are no rewards; here it stays in view all the same.
  _rewardRoot->SetActive(true);
  co_await OpenAsync("se_win");
  co_await Tween(this, 0.5f, [this, score, format](float share) {
    // The last step takes the score itself, since very large ones would lose digits in `double`.
    UIExtension::Set(_score, Format(format, share == 1 ? score : int64_t(double(share) * double(score))));
  }).On(Clock::Real);
  for (auto& cell : cells) cell->TreasureOpen();
}

Task<> DefenceResultPanel::InitializeAsync(int64_t score, Rewards rewardItems, bool openNextLevel) {
  co_await ShowScoreAsync(score, "{0}", rewardItems);
  // Not awaited: the panel goes on to the story and the wait for dismissal while the popup stands.
  if (openNextLevel) PopupExtension::ShowOk(App::Popup(), E_Localize::DefenceOpenNextLevel).Forget();
  co_await DelayMs(500, Clock::Real);
  PanelManager::Instance()->ShowStoryAnimation(E_StoryStamp::FirstDefence).Forget();
  co_await WaitForDismissalAsync(false);
}

Task<> NoDieBossResultPanel::InitializeAsync(int64_t score, int32_t killCount, float levelBonus, Rewards rewardItems,
                                             bool openNextLevel) {
  // The rate is in thousandths per kill: 5 gives 0.005, so 20 kills show as x20 (10%).
  const float killRate = float(GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossKillBonusRate)) * 0.001f;
  UIExtension::Set(_killMonster, Format("x{0} ({1:N0}%)", killCount, killRate * float(killCount) * 100));
  UIExtension::Set(_levelBonus, Format("{0:N0}%", levelBonus * 1000 * 100));

  co_await ShowScoreAsync(score, "{0:N0}", rewardItems);
  if (openNextLevel) PopupExtension::ShowOk(App::Popup(), E_Localize::NoDieBossOpenNextLevel).Forget();
  co_await WaitForDismissalAsync(false);
}

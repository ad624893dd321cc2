/*
 * Carries a result panel from its first frame to its dismissal. `Begin` comes first and locks the
 * button, `FillAsync` makes the reward cells while the clip stands still, and `OpenAsync` plays
 * it. `WaitForDismissalAsync` comes last, since it unlocks the button. Derived panels hold its
 * countdown through `_popupCount`.
 */
#include "ui/reward/result/ResultPanel.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/sound/SoundManager.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/session/GoAppWatcher.h"
#include "engine/core/Waits.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/lists/ScrollView.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
constexpr float TwoRows = 342;
}

Task<ResultPanel::Cells> ResultPanel::FillAsync(Handle<Node> block, Handle<RewardIconView> model, Rewards rewards) {
  Cells cells;
  block->SetActive(rewards && !rewards.empty());
  if (!rewards) co_return cells;
  for (auto reward : ProjectUtil::Summed(rewards)) {
    auto cell = model->GetNode().CopyTo(*model->GetNode().Parent());
    cell->SetActive(true);
    cells.push_back(cell->Get<RewardIconView>());
    // Each cell is awaited, so all of them are ready before the caller plays the clip.
    co_await cells.back()->InitializeAsync(reward, {.AsChest = true});
  }
  if (auto list = model->GetNode().GetAbove<ScrollView>()) UIExtension::FitHeight(*list, TwoRows);
  co_return cells;
}

void ResultPanel::TellReason(const std::string& reason) { UIExtension::SetOrHide(_reason, reason); }

void ResultPanel::Begin() {
  GetNode().SetActive(true);
  BackKey::Register(_button);  // at once, so that the key never reaches the battle
  _button->SetInteractable(false);
  _autoCloseTip->GetNode().SetActive(false);
  _animation->Pause();
  // Held here until `OpenAsync`, so filling the cells doesn't eat into the clip.
  _animation->SetNormalizedTime(0);
}

Task<> ResultPanel::OpenAsync(std::string sound) {
  App::Sound()->PlaySe(sound);
  co_await _animation->PlayAsync();
}

Task<> ResultPanel::WaitForDismissalAsync(bool autoClose) {
  _button->SetInteractable(true);
  Completion<> timeUp;
  Subscription countdown;
  int32_t left = GlobalConfigMaster::GetInt(E_GlobalConfig::AutoCloseTime);
  auto showLeft = [&] {
    _autoCloseTip->SetText(Localize::WithArgs(Localize::Get(E_Localize::AutoCloseFormat, "Auto Close {0}s"), left));
  };
  if (autoClose) {
    _autoCloseTip->GetNode().SetActive(true);
    showLeft();
    // The locals taken by reference live in this coroutine's frame until the wait below ends. With
    // 3 seconds the tip shows 3, then 2, 1, 0, and the third tick closes; ticks while a popup is
    // open don't count.
    countdown = Interval(1, Clock::Real).Subscribe(this, [&](int64_t) {
      if (_popupCount > 0) return;
      --left;
      showLeft();
      if (left <= 0) timeUp.Set();
    });
  }
  // Without `autoClose` nothing sets `timeUp`, so only `DismissedBy` can end the wait.
  co_await WhenAny(DismissedBy(_button), timeUp.Wait());
}

Task<> ResultPanel::DismissedBy(Handle<Button> button) {
  // Whoever has fallen asleep over it finds the automatic battle further on.
  auto holdsUpBattle = [] { return App::FlashMemory()->AutoBattle && App::Watcher()->HasPlayerGone(); };
  // Both conditions must hold at once: a player who is away without the automatic battle finds the
  // panel still open.
  co_await WhenAny(ButtonClickEventHelper::OnClickEvent(button, "se_close").First(), Until(holdsUpBattle));
}

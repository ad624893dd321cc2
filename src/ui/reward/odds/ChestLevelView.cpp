/*
 * Shows the level of a chest as a bar, a count and the reward, and can play the growth that the
 * latest openings brought. `Initialize` comes first, since everything else reads the model it
 * stores. `UpdateView` draws any amount of experience at once, and `ShowAnimation` moves the bar
 * from the earlier amount to the present one. Later changes of the model redraw the view through a
 * subscription.
 */
#include "ui/reward/odds/ChestLevelView.h"

#include <cmath>

#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "engine/core/Format.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/odds/TreasureGroupProbPopup.h"

void ChestLevelView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_info).Subscribe(
      this, [this] { return TreasureGroupProbPopup::OpenFor(_data->Key()); });
}

Observable<>& ChestLevelView::OnClickReward() { return _rewardIconView->OnClick(); }

void ChestLevelView::Initialize(Ref<UserChestLevelModel> model, int32_t playCount, bool animationReady) {
  _playCount = playCount;
  _data = std::move(model);
  _tip->SetText(_data->Data()->Tip());
  _current->GetNode().SetActive(!animationReady);
  // With 120 experience and 10 openings to animate, it first draws 110, the state before them.
  UpdateView(_data->Exp() - (animationReady ? _playCount : 0));
  _following = _data->OnUpdate().Subscribe(this, [this] { UpdateView(_data->Exp()); });
}

void ChestLevelView::UpdateView(int64_t exp) {
  const auto level = New<DataChestLevel>(_data->Key(), exp);
  // At the highest level there is no next goal to count towards, so the text stays empty.
  _current->SetText(level->Level() < level->MaxLevel() ? Format("{0}/{1}", level->CurrentExp(), level->NeedExp()) : "");
  _slider->SetValue(level->ExpRate());
  _level->SetText(level->Name());

  const auto& reward = _data->RewardGroup();
  const bool hasReward = reward && !reward->Rewards().empty();
  _rewardRoot->SetActive(hasReward);
  if (hasReward) {
    _rewardIconView->InitializeAsync(reward->RewardsForDisplay()[0], {.AsChest = true, .TellsOdds = true}).Forget();
    _completeMark->SetActive(_data->CanReward());
  }
  // While the reward can be claimed, a touch is left to whoever listens through `OnClickReward`
  // instead of opening details.
  _rewardIconView->SetDisableButtonDetail(_data->CanReward());
  _rewardIconView->Get<Button>()->SetGives(_data->CanReward());
}

Task<> ChestLevelView::SlideAsync(float rate) {
  // Starts from wherever the bar stands and takes half a second, however far it has to go.
  co_await Tween::To(
      this, [this] { return _slider->Value(); }, rate, 0.5f, [this](float value) { _slider->SetValue(value); })
      .On(Clock::Real);
}

Task<> ChestLevelView::ShowAnimation(float delay) {
  // Built at the old experience to learn the starting level, then raised to the present one, which
  // gives the end of the loop.
  const auto level = New<DataChestLevel>(_data->Key(), _data->Exp() - _playCount);
  const int32_t start = level->Level();
  level->UpdateExp(_data->Exp());
  UpdateView(_data->Exp() - _playCount);
  co_await DelayMs(int32_t(std::nearbyint(delay * 1000)), Clock::Real);

  // One full bar for each level gained: from level 3 to 5 it fills twice, then slides to the share
  // reached within level 5.
  for (int32_t passed = start; passed < level->Level(); ++passed) {
    co_await SlideAsync(1);
    // Reaching the highest level leaves the bar full, as no further level begins from empty.
    if (passed + 1 != level->MaxLevel()) _slider->SetValue(0);
  }
  co_await SlideAsync(level->ExpRate());
  _current->GetNode().SetActive(true);
  UpdateView(_data->Exp());
}

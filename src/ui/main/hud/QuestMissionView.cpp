/*
 * Binds one mission to its widgets and keeps them in step with it. InitializeAsync cuts the
 * subscriptions to the former mission and fills the view once by hand; from then on the mission's
 * own signals lead to UpdateView and Rewarded. Both go through SetComplete, which couples the
 * completion mark with the look of the button. The tutorial mark blinks on a separate timer, which
 * a click, a completed mission or a new binding stops.
 */
#include "ui/main/hud/QuestMissionView.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Mission.h"
#include "master/text/Localize.h"

void QuestMissionView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { StopTutorial(); });
}

Task<> QuestMissionView::InitializeAsync(Ref<UserMissionModel> model, Ref<UserDataModel> userData) {
  _data = model;
  Ref<DataMission> mission = model->Data();
  GetNode().SetActive(true);
  // The view can be bound again. Signals of the former mission must end here, or they would still
  // call UpdateView, which reads the new _data.
  _following.Dispose();
  StopTutorial();

  UpdateView(model->Current(), mission->TargetValue());
  ShowTexts();
  _following.Add(
      model->OnUpdate().Subscribe(this, [this](int32_t current, int32_t goal) { UpdateView(current, goal); }));
  _following.Add(model->OnRewarded().Subscribe(this, [this] { Rewarded(); }));
  _slider->GetNode().SetActive(mission->IsShowProgress());
  if (_go) _go->SetActive(mission->Mission() != E_Mission::LoginCount);  // which only another day brings
  SetComplete(model->IsComplete());
  if (_rewarded) _rewarded->SetActive(false);
  // Must follow SetComplete above, because Rewarded() takes the completion mark away again: a
  // claimed mission shows as rewarded, not as claimable.
  if (model->IsRewarded()) Rewarded();

  Ref<DataRewardItem> reward = mission->Reward();
  _rewardIconView->GetNode().SetActive(bool(reward));
  if (_shiny) {
    const int32_t beginnerQuests = GlobalConfigMaster::GetInt(E_GlobalConfig::FirstLookHideQuestIndex);
    const bool invites = reward && userData && userData->LastQuestIndex() < beginnerQuests;
    invites ? _shiny->PlayShine(0.8f, 2.5f) : _shiny->StopShine();
  }
  if (!reward) co_return;
  if (_otherRewards) {
    const auto others = mission->RewardGroup()->RewardsForDisplay().Where([&](auto& other) { return other != reward; });
    _otherRewards->GetNode().SetActive(!others.empty());
    _otherRewards->InitializeAsync(others).Forget();
  }
  co_await _rewardIconView->InitializeAsync(reward, {.AsChest = true, .TellsOdds = true});
  // While the icon loaded, another call may have bound a different mission, or this one may have
  // been completed. Only if neither happened does the mark start to blink.
  if (_tutorial && _data == model && mission->Param3() == 1 && !model->IsComplete()) BlinkTutorial();
}

void QuestMissionView::ShowTexts() {
  const DataMission& mission = *_data->Data();
  UIExtension::Set(_desc, mission.Desc());
  UIExtension::SetActive(_subDesc, mission.IsCheckTime());
  if (mission.IsCheckTime()) UIExtension::Set(_subDesc, mission.DescCheckTime());
  UIExtension::SetActive(_remain, mission.IsPeriod());
  if (mission.IsPeriod())
    UIExtension::Set(_remain, ProjectUtil::GetD_DayShort(mission.EndDate() - App::Ntp()->UtcNow()));
}

void QuestMissionView::UpdateView(int32_t current, int32_t target) {
  // A rewarded mission is left out, so that a late update doesn't bring back the mark that
  // Rewarded() has cleared.
  if (!_data->IsRewarded() && _data->IsComplete()) {
    SetComplete(true);
    StopTutorial();
  }
  _currentText->SetText(_data->GetProgressText());
  // A target below 1 gives 0 instead of a division by zero, and progress past the target is
  // capped: 2 of 5 sets 0.4, 7 of 5 sets 1.
  if (_data->Data()->IsShowProgress())
    _slider->SetValue(target < 1 ? 0 : float(std::min(current, target)) / float(target));
}

void QuestMissionView::Rewarded() {
  if (_rewarded) _rewarded->SetActive(true);
  SetComplete(false);
}

void QuestMissionView::SetComplete(bool isComplete) {
  _complete->SetActive(isComplete);
  _button->SetGives(isComplete);
}

std::string QuestMissionView::RewardTitle(const std::vector<std::string>& quests) {
  constexpr size_t mostNamed = 4;
  if (quests.size() < 2) return "";
  std::string others;
  // The first quest goes into the title itself. With six quests this loop adds those at 1 to 3,
  // and the line after it counts 6 - 4 = 2 more; with four or fewer that line is left out.
  for (size_t i = 1; i < std::min(quests.size(), mostNamed); ++i) others += "\n" + quests[i];
  if (const int32_t more = int32_t(quests.size()) - int32_t(mostNamed); more > 0)
    others += "\n" + Format(Localize::Get("QuestsDoneMore"), more);
  return Format(Localize::Get("QuestsDone"), quests[0], others);
}

void QuestMissionView::BlinkTutorial() {
  ShowTutorial(true);
  _blinking =
      Interval(GlobalConfigMaster::GetFloat(E_GlobalConfig::QuestTutorialMarkTime)).Subscribe(this, [this](int64_t) {
        // Each tick flips the mark by its present state. ShowTutorial may refuse to light it, so
        // it stays dark through a fight and blinks on at the parking stage.
        ShowTutorial(!_tutorial->IsSelfActive());
      });
}

void QuestMissionView::ShowTutorial(bool on) {
  const auto battle = BattleManager::Instance();
  _tutorial->SetActive(on && (!battle || battle->DataWorld()->IsParkingStage()));
}

void QuestMissionView::StopTutorial() {
  _blinking.Dispose();
  if (_tutorial) _tutorial->SetActive(false);
}

/*
 * Lists missions by category, pays the finished ones and sends the player on to the others.
 * ShowAsync draws the remembered tab, subscribes to the manager and then waits until the popup
 * closes. Changes reported by the manager and a switch of tab both redraw through UpdateView,
 * which also keeps the current category and its end time. A tap on a row goes through TouchAsync
 * to ClaimAsync or to MissionGuide. Besides the close button, one shared signal, _subjectLeave,
 * closes the window; the manager's refresh, the release of the battle and the guide lead to it.
 */
#include "ui/mission/MissionPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "engine/data/Preferences.h"
#include "framework/save/SaveDataManager.h"
#include "framework/time/TimeUtility.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/MissionEnums.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/MissionGuide.h"

namespace {

constexpr const char* latestCategoryKey = "LatestMissionCategory";

bool IsAnyRunning(const MissionManager& manager, E_MissionCategory category) {
  const int64_t now = App::Ntp()->UnixTimeMs();
  return bool(manager.GetList(category).Find([&](auto& model) { return model->Data()->IsReady(now); }));
}

/// Categories without one tell the time that is left instead.
std::optional<E_Localize> ExplanationOf(E_MissionCategory category) {
  switch (category) {
    case E_MissionCategory::Challenge: return E_Localize::MissionChallengeDesc;
    case E_MissionCategory::Period: return E_Localize::MissionPeriodDesc;
    case E_MissionCategory::CreateTime: return E_Localize::MissionNewbieDesc;
    default: return {};
  }
}

/// So that this day's or week's missions aren't issued a second time.
void StampClaim(UserDataModel& user, E_MissionCategory category) {
  const DateTime utc = App::Ntp()->UtcNow();
  if (category == E_MissionCategory::Daily) user.AddDailyLoginStamp(TimeUtility::GetTimeStringToInt(utc));
  if (category == E_MissionCategory::Weekly) user.AddWeekLoginStamp(TimeUtility::GetWeekOfYearWithYear(utc));
}

List<Ref<DataRewardItem>> Grant(const DataMission& mission) {
  const auto user = PlaySession::CurrentUser();
  const auto rewards = mission.RewardGroup()->Rewards();
  New<RewardUseCase>(user, PlaySession::CurrentHero())->Apply(rewards);
  PlaySession::NoteAction(Format("Mission Reward {0}", mission.MissionId()));
  StampClaim(*user, mission.Category());
  New<UserLogUseCase>()->GetItem(E_LogEvent::Mission, rewards, {mission.MissionId()});
  return rewards;
}

}  // namespace

Task<> MissionPopup::ShowAsync(Ref<MissionManager> manager, std::optional<E_MissionCategory> tab) {
  _manager = manager;
  InitializeTabs();
  // The tab was set without its event, so the first drawing has to be asked for.
  UpdateView(E_MissionCategory(_tab->CurrentIndex()), manager);
  FollowManager();
  _listView->OnClick().Subscribe(this, [this](const Ref<UserMissionModel>& mission) { return TouchAsync(mission); });
  AddCloseTask(_subjectLeave.First(), -1);
  manager->CheckMissionByManual().Forget();  // the rows follow; without a network each rank takes 15 s
  CurrencyView::ShowAbove(*this);
  // The wish is met only once the popup stands; SetTab does nothing if that category is already
  // shown.
  if (tab) OnShowComplete().Subscribe(this, [this, tab] { SetTab(*tab); });
  co_await ShowUntilClosed(this, _btn_close);
  // What was done meanwhile is claimed, or left for later.
  if (auto& ui = BattleUI::Instance()) ui->Side("missions").SetNew(false);
}

void MissionPopup::InitializeTabs() {
  const bool hasPeriod = IsAnyRunning(*_manager, E_MissionCategory::Period);
  const bool hasNewbie = IsAnyRunning(*_manager, E_MissionCategory::CreateTime);
  int32_t index = SaveDataManager::Store().GetInt(latestCategoryKey, 0);
  // A stored tab whose missions have run out would be hidden, so the first one takes its place.
  // The store itself keeps the old choice until OnTab fires.
  if (index == int32_t(E_MissionCategory::Period) && !hasPeriod) index = 0;
  if (index == int32_t(E_MissionCategory::CreateTime) && !hasNewbie) index = 0;
  _tab->ToggleWithoutSendEvent(index);
  _periodButton->SetActive(hasPeriod);
  _newbieButton->SetActive(hasNewbie);
  if (!hasPeriod && !hasNewbie) _tab->SetButtonWidth(300);
  _tab->OnTab().Subscribe(this, [this](int32_t chosen) {
    UpdateView(E_MissionCategory(chosen), _manager);
    SaveDataManager::Store().SetInt(latestCategoryKey, chosen);
  });
}

void MissionPopup::FollowManager() {
  auto redraw = [this](const Ref<UserMissionModel>&) { UpdateView(E_MissionCategory(_tab->CurrentIndex()), _manager); };
  _manager->OnUpdateQuest().Subscribe(this, redraw);
  _manager->OnNextMission().Subscribe(this, redraw);
  _manager->OnRefresh().Subscribe(this, [this] { _subjectLeave.Send(); });
  // From then on only the next battle's manager can pay them.
  if (auto& battle = BattleManager::Instance()) battle->OnReleased().Subscribe(this, [this] { _subjectLeave.Send(); });
  Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { ShowRemainTime(); });
}

void MissionPopup::ShowRemainTime() {
  UIExtension::Set(_remainTime, Localize::Get("ChallengeEventEndIn") + " " +
                                    ProjectUtil::GetRemainTime(_endTime, App::Ntp()->UtcNow()));
}

Task<> MissionPopup::ShowChallengesAsync() {
  // The manager is reached through the battle, so without one nothing opens.
  const Handle<BattleManager> battle = BattleManager::Instance();
  if (battle) co_await OpenWindow<MissionPopup>(battle->Mission(), E_MissionCategory::Challenge);
}

void MissionPopup::SetTab(E_MissionCategory mission) {
  if (mission != _currentCategory) _tab->Toggle(int32_t(mission));
}

void MissionPopup::UpdateView(E_MissionCategory category, const Ref<MissionManager>& manager) {
  _currentCategory = category;
  auto missions = manager->GetList(category).Where([](auto& model) { return model->IsActive(); });
  // False sorts before true, so missions ready to claim come first, then all others by order. A
  // claimable one of order 9 is (false, 9) and precedes an unfinished one of order 1, (true, 1); a
  // rewarded one ranks with the unfinished.
  missions.SortBy(
      [](auto& model) { return std::pair(!model->IsComplete() || model->IsRewarded(), model->Data()->Order()); });
  // Known rows keep their places and new ones go to the end, so nothing jumps under the finger
  // after a claim. With A and B listed, a follow-up C gives A, B, C, wherever the sort would put
  // it.
  auto& rows = _rows[category];
  for (auto& mission : missions) {
    if (!rows.Contains(mission)) rows.Add(mission);
  }
  _listView->InitializeAsync(rows, category).Forget();
  for (size_t i = 0; i < _news.size(); ++i) {
    const auto other = E_MissionCategory(i);
    _news[i]->SetActive(other != category && manager->IsCompleteAny(other));
  }

  const DateTime utc = App::Ntp()->UtcNow();
  // All categories but the weekly one get the next UTC midnight: at 21:30 that leaves 2 h 30 min.
  // Where an explanation is shown, this time stays hidden.
  _endTime = category == E_MissionCategory::Weekly ? ProjectUtil::GetNextWeek(utc, DayOfWeek::Monday)
                                                   : utc.Date() + TimeSpan::FromDays(1);
  ShowRemainTime();
  const auto explanation = ExplanationOf(category);
  UIExtension::SetActive(_remainTime, !explanation);
  UIExtension::SetActive(_extensionDesc, bool(explanation));
  if (explanation) UIExtension::Set(_extensionDesc, *explanation);
}

Task<> MissionPopup::TouchAsync(Ref<UserMissionModel> mission) {
  if (mission->IsRewarded()) co_return;
  if (mission->IsComplete()) co_return co_await ClaimAsync(mission);
  const auto leave = [this] { _subjectLeave.Send(); };
  // The guide calls `leave` itself for what is done on the field and then gives false, so one tap
  // sends it once at most.
  if (co_await MissionGuide::MoveAsync(mission, leave)) leave();
}

Task<> MissionPopup::ClaimAsync(Ref<UserMissionModel> mission) {
  // One claim at a time, whichever mission: the flag holds through the save and the showing of the
  // reward, so a second tap meanwhile does nothing.
  if (_isClaiming) co_return;
  const FlagScope claiming(_isClaiming);
  // With the setting at 1, no reward is paid while the network time isn't valid.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::CheckNetworkByReward) == 1 && !App::Ntp()->IsValid()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
    co_return App::Ntp()->GetTimestamp();
  }
  if (!co_await _manager->CompleteAsync(mission)) co_return;
  // Only after the manager has accepted the completion, and before the save, so that the save can
  // hold both the reward and the stamp.
  const auto rewards = Grant(*mission->Data());
  const bool hasTreasure = bool(rewards.Find([](auto& reward) { return bool(reward->TreasureData()); }));
  // A treasure among the rewards calls for the cloud save, other rewards for the one in passing.
  // Either is awaited before the reward is shown.
  co_await (hasTreasure ? IBattleProgress::Current().SaveToCloud() : IBattleProgress::Current().SaveInPassing());
  // The row has shown only the first.
  const std::string title = rewards.Count() > 1 ? mission->Data()->Desc() : "";
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), rewards, title, true);
}

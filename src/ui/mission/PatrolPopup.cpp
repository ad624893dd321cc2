/*
 * Shows what the patrol has gathered since its start stamp, and pays it out on a claim. The
 * minutes passed and the stamp, used as the seed, go into the drawing of the rewards. Tick runs
 * each second and refills the window when the minute has changed, or else only updates the lock.
 * ClaimAsync grants the items on show and then moves the stamp, which begins both the gathering
 * and the lock anew. While _isClaiming is set, Tick and further presses do nothing.
 */
#include "ui/mission/PatrolPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataPatrolReward.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/mission/PatrolRewardMaster.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/mission/PatrolFastPopup.h"

namespace {

DateTime PatrolStart() { return DateTime::FromUnixMs(PlaySession::CurrentUser()->PatrolTs()); }

// Counts from the same stamp as the gathering: with 10 minutes configured, a claim at 12:00 can be
// followed by the next at 12:10.
DateTime EndOfPatrolLock() {
  return PatrolStart() + TimeSpan::FromMinutes(GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolCanRewardTime));
}

int32_t MostMinutes() { return GlobalConfigMaster::GetInt(E_GlobalConfig::PatrolMaxTimeByMinute); }

/// Those that count so far.
int32_t PatrolMinutes() {
  // A clock that is behind the stamp gives 0, not a negative time. With a maximum of 720, 800
  // minutes count as 720. The fraction is cut off, so 59.9 gives 59.
  return int32_t(std::clamp((App::Ntp()->UtcNow() - PatrolStart()).TotalMinutes(), 0.0, double(MostMinutes())));
}

}  // namespace

Task<> PatrolPopup::ShowAsync() {
  const auto user = PlaySession::CurrentUser();
  UIExtension::Set(_desc, E_Localize::PatrolDesc, MostMinutes() / 60);
  const int32_t difficulty = user->StagesWonOnHard() > 0 ? 1 : 0;  // which count beyond all others
  // The record by difficulty is a single value that must be turned into world and stage, while the
  // other is kept as the two already.
  const WorldStage best = difficulty > 0 ? DataWorld::GetStageToWorld(user->GetBestStageByDifficulty(difficulty))
                                         : WorldStage(user->BestRecordWorld(), user->BestRecordStageIndex());
  UIExtension::Set(_tip, DataWorld::GetStageText(best.World, best.StageIndex, E_Localize::PatrolTip, difficulty));
  co_await InitializeAsync();
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);
  ButtonClickEventHelper::OnClickEvent(_btn_reward).Subscribe(this, [this] { return ClaimAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btn_fastRewrad).Subscribe(this, [] { return OpenWindow<PatrolFastPopup>(); });
  UIExtension::SetActive(_btn_fastRewrad, PlaySession::IsUnlock(E_Contents::PatrolFast));
  Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Tick(); });
  CurrencyView::ShowAbove(*this);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> PatrolPopup::InitializeAsync() {
  // Kept for Tick, which compares it with the clock, and for ClaimAsync, which logs it.
  _patrolTime = PatrolMinutes();
  UIExtension::Set(_txtTotalTime, E_Localize::PatrolCurrentTime,
                   ProjectUtil::GetTimeString(TimeSpan::FromMinutes(_patrolTime), false, true));
  ShowRates();
  ShowLock();
  // The stamp stays the same until a claim, so each refill asks with the same seed and only the
  // minutes differ.
  return _rewards->InitializeAsync(_patrolTime, PlaySession::CurrentUser()->PatrolTs());
}

/// A claim grants what shows, and begins the time anew: so each minute that passes has to show.
void PatrolPopup::Tick() {
  // A refill during a claim would change _patrolTime before it is logged, and ShowLock could turn
  // the button on again.
  if (_isClaiming) return;
  // Once the maximum is reached the minutes stand still, and only the lock is updated from then
  // on.
  if (PatrolMinutes() != _patrolTime) return InitializeAsync().Forget();
  ShowLock();
}

void PatrolPopup::ShowRates() {
  const auto rows = PatrolPay()->Masters();
  auto show = [this](size_t line, const Ref<PatrolRewardMaster>& row, const auto& icon) {
    _rateRoots[line]->SetActive(true);
    UIExtension::LoadIcon(_rateIcons[line], icon);
    // A Min of 2 and a Max of 5 show as "2-5", and equal ends as one number.
    const std::string count = row->Min < row->Max ? Format("{0}-{1}", row->Min, row->Max) : std::to_string(row->Min);
    UIExtension::Set(_rateTexts[line], E_Localize::PatrolRewardHourFormat, count, TimeOut(row->Time));
  };
  // Hides each line first, so that one whose row is missing in the current masters doesn't keep
  // what it showed before.
  for (auto& root : _rateRoots) root->SetActive(false);
  if (auto experience = rows.Find([](auto& row) { return row->ItemType == "UserExp"; })) {
    show(0, experience, New<DataItem>(Const::ITEM_ID_EXP, 0));
  } else if (auto chests = rows.Find([](auto& row) { return row->ItemType == "Treasure"; })) {
    show(0, chests, New<DataTreasure>(chests->ItemId));
  }
  for (size_t line = 0; auto key : {E_GlobalConfig::PatrolHourSubItemId, E_GlobalConfig::PatrolHourSubItemId2}) {
    ++line;
    const int32_t id = GlobalConfigMaster::GetInt(key);
    auto item = rows.Find([id](auto& row) { return row->ItemType == "Item" && row->ItemId == id; });
    if (id > 0 && item) show(line, item, New<DataItem>(id, 0));
  }
}

void PatrolPopup::ShowLock() {
  // One reading of the clock serves the button, the lock and the time left, so they can't
  // disagree.
  const DateTime now = App::Ntp()->UtcNow(), end = EndOfPatrolLock();
  _btn_reward->SetInteractable(now >= end);
  _rewardLock->SetActive(now < end);
  UIExtension::Set(_rewardRemainTime, ProjectUtil::GetRemainTime(end, now));
}

Task<> PatrolPopup::ClaimAsync() {
  if (_isClaiming) co_return;
  const FlagScope claiming(_isClaiming);
  // Checked before the button is turned off, so a refusal here leaves it as it was.
  if (!App::Ntp()->IsValid()) co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime);
  _btn_reward->SetInteractable(false);
  const bool isOnline = co_await App::Ntp()->CheckInternetAsync();
  if (IsDestroyed()) co_return;
  if (!isOnline) {
    // Turns the button on again if the lock has ended, since it was turned off for the check.
    ShowLock();
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
  }
  // The clock is read again after the wait. On this way out the button stays off until the next
  // Tick sets it by the lock.
  if (App::Ntp()->UtcNow() < EndOfPatrolLock()) co_return;

  // No wait lies between the grant and the new stamp, and FinishAsync saves after both, so the
  // rewards and the new start are saved together.
  const PatrolGrant grant(_rewards->Items());
  PlaySession::CurrentUser()->PatrolRewardStamp(App::Ntp()->UnixTimeMs());
  // Still the minutes that were claimed, as Tick has been held back since the press.
  co_await grant.FinishAsync(E_LogEvent::Patrol, {_patrolTime});
  co_await grant.ShowUserLevelUp();
  if (!IsDestroyed()) co_await InitializeAsync();
}

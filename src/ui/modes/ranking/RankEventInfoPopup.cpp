/*
 * Shows a ranking event and pays out its reward. The window draws its times and its claim button
 * again each second; ClaimAsync reads the standings afresh, asks, grants and saves. The event's
 * key in the user's RankRewardLogs is the record of a claim: Grant writes it, and both the window
 * and the side button read it. The side button decides in Initialize whether it is offered, and
 * checks the event again at the tap because time has passed since.
 */
#include "ui/modes/ranking/RankEventInfoPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/rules/score/RankEventUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/DateTime.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/ranking/RankRewardPopup.h"
#include "ui/modes/ranking/RankingPopup.h"

Task<> RankEventInfoPopup::ShowAsync(Ref<DataRankEvent> data, List<Ref<DataRank>> ranks, Ref<DataRank> myRank) {
  _event = data;
  _ranks = ranks;
  _mine = myRank;
  SetTitle(data->Name());
  UIExtension::Set(_tip, data->Tip());
  RankingPopup::ShowOwnRow(_myRank, _myScore, _mine);
  const auto refresh = [this] {
    ShowTimes();
    ShowClaim();
  };
  refresh();
  // The ranks may be settled while the window is open, and the claim button then wakes without a
  // new showing.
  Interval(1, Clock::Real).Subscribe(this, [refresh](int64_t) { refresh(); });

  ButtonClickEventHelper::OnClickEvent(_reward).Subscribe(
      this, [this] { return RankRewardPopup::Open(_event->RewardMasters()); });
  ButtonClickEventHelper::OnClickEvent(_rank).Subscribe(this, [this] { return ShowRankingAsync(); });
  ButtonClickEventHelper::OnClickEvent(_confirm).Subscribe(this, [this] { return ClaimAsync(); });
  co_await AddBottomCloseButtonAsync();
  CurrencyView::ShowAbove(*this);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

bool RankEventInfoPopup::IsSettled() const { return _event->IsCheck(App::Ntp()->UnixTimeMs()); }
bool RankEventInfoPopup::IsClaimed() const {
  return PlaySession::CurrentUser()->RankRewardLogs().Contains(_event->Key());
}

void RankEventInfoPopup::ShowTimes() {
  const DateTime now = App::Ntp()->UtcNow();
  if (IsSettled()) {
    // Only this date is turned to local time, for reading. The countdowns compare with UtcNow, and
    // a shift on one side alone would move them by the zone's offset.
    UIExtension::Set(_rankingStartText, E_Localize::RankingEventCheckStartFormat,
                     ProjectUtil::GetTimeFormatShort(_event->CheckDate().ToLocal()));
  } else {
    UIExtension::Set(_rankingStartText, E_Localize::RankingEventCheckStartRemain,
                     ProjectUtil::GetRemainTimeShort(_event->CheckDate(), now));
  }
  UIExtension::Set(_remainText, ProjectUtil::GetRemainTime(_event->EndDate(), now));
}

/// Where no ranking could be read, a tap tries again.
void RankEventInfoPopup::ShowClaim() {
  // A player missing from a ranking that was read can't claim; an empty ranking leaves the button
  // on once the ranks are settled.
  _confirm->SetInteractable(IsSettled() && (_mine || _ranks.empty()) && !IsClaimed());
  _confirmCheckMark->SetActive(IsClaimed());
}

Task<> RankEventInfoPopup::ShowRankingAsync() {
  if (!RankingPopup::CheckAny(_ranks)) co_return;
  // The ranking type's own title is looked up first, with the default title to fall back on.
  const std::string title =
      Localize::Get("RankEventTitle_" + ToText(_event->RankingType()), Localize::Get(E_Localize::RankingTitleDefault));
  co_await OpenWindow<RankingPopup>(title, std::string(), _ranks, _mine, false);
}

Task<> RankEventInfoPopup::ClaimAsync() {
  // The check applies only where the config value is 1. The message isn't awaited, so the clock is
  // asked for its time while it still stands, and a later tap can succeed.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::CheckNetworkByReward) == 1 && !App::Ntp()->IsValid()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
    co_return App::Ntp()->GetTimestamp();
  }
  // The flag keeps out a second tap during the awaits below. An event without tiers must stop
  // here, because Grant falls back on the last tier.
  if (_isClaiming || !IsSettled() || IsClaimed() || _event->RewardMasters().empty()) co_return;
  const FlagScope claiming(_isClaiming);

  const auto standings = co_await New<RankEventUseCase>()->GetRankingData(_event->RankingType(), true);
  // The window may be gone after the await, so this is asked before its fields are touched.
  if (IsDestroyed() || !RankingPopup::CheckAny(standings.first)) co_return;
  std::tie(_ranks, _mine) = standings;
  RankingPopup::ShowOwnRow(_myRank, _myScore, _mine);
  ShowClaim();
  if (!_mine) co_return;
  const bool agrees = co_await PopupExtension::ShowYesNoText(
      App::Popup(), Localize::GetWithArgs(E_Localize::AskRankingEventConfirm, _mine->Rank()));
  // Looked up again because the question may have stood open for long, and the reward could have
  // been claimed meanwhile.
  if (!agrees || IsClaimed()) co_return;

  auto rewards = Grant(*_mine);
  if (!IsDestroyed()) ShowClaim();
  // Saved before the rewards are shown, so that leaving the game at that window doesn't cost the
  // player the claim.
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowRewardMulti(
      PanelManager::AboveWindows(), rewards, Localize::GetWithArgs(E_Localize::RankingEventRewardTitle, _mine->Rank()),
      true);
}

List<Ref<DataRewardItem>> RankEventInfoPopup::Grant(const DataRank& mine) {
  auto& tiers = _event->RewardMasters();
  // Both bounds belong to the tier, and a rank outside all of them gets the last one. With tiers 1
  // to 1, 2 to 10 and 11 to 100, rank 10 wins the second and rank 500 the third.
  auto tier = tiers.Find([&](auto& row) { return row->rank_min <= mine.Rank() && mine.Rank() <= row->rank_max; });
  auto rewards = New<DataRewardGroup>((tier ? tier : tiers.Last())->reward_id)->Rewards();

  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rewards);
  // Written together with the reward, before any await, so that a save can't hold one without the
  // other.
  PlaySession::CurrentUser()->AddRankReward(_event->Key());
  New<UserLogUseCase>()->GetItem(E_LogEvent::RankEvent, rewards, {mine.Rank(), mine.Score()});
  return rewards;
}

void RankEventButtonView::Initialize(Ref<DataRankEvent> data) {
  _event = std::move(data);
  SideButton& side = *Get<SideButton>();
  // Initialize runs again at each update, but the click is wired once. OpenAsync reads `_event` at
  // the tap and so finds the newest.
  if (!side.IsWired()) side.Clicks().Subscribe(this, [this] { return OpenAsync(); });

  auto server = App::Firebase()->Remote()->GetCurrentSever();
  const DateTime now = App::Ntp()->UtcNow();
  // No event, a server that switches events off, or an event outside its time takes the button
  // away. Server data that is missing switches nothing off.
  if (!_event || (server && server->DisableRankEvent == 1) || !_event->IsReady(now.UnixMs()))
    return side.SetOffered(false);

  UIExtension::LoadIcon(side.Icon(), _event);
  UIExtension::Set(side.Label(), E_Localize::RankingEventButtonName);
  const bool showsTime = GlobalConfigMaster::GetInt(E_GlobalConfig::RankEventButtonShowRemain) == 1;
  side.SetNote(showsTime ? ProjectUtil::GetRemainTimeShort(_event->EndDate(), now) : "");
  // With the config at 1 only players who can enter see the button; otherwise the others see it
  // too, and a tap tells them what they need.
  side.SetOffered(GlobalConfigMaster::GetInt(E_GlobalConfig::RankEventButtonShowCanEntry) != 1 || _event->CanEntry());
  side.SetNew(_event->IsCheck(now.UnixMs()) && _event->CanEntry() &&
              !PlaySession::CurrentUser()->RankRewardLogs().Contains(_event->Key()));
}

Task<> RankEventButtonView::OpenAsync() {
  if (!_event || _isOpen) co_return;
  const FlagScope open(_isOpen);
  if (!_event->CanEntry()) co_return co_await PopupExtension::ShowOkText(App::Popup(), _event->GetMessageNeedUnlock());
  if (!_event->IsReady(App::Ntp()->UnixTimeMs()))
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::RankingEventPeriodEnd);
  // Opening takes the mark away even if nothing is claimed; the next Initialize sets it again
  // while the reward waits.
  Get<SideButton>()->SetNew(false);
  co_await New<RankEventUseCase>()->ShowEventAsync(_event);
}

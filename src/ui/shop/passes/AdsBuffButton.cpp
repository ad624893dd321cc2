/*
 * Runs one button that starts a timed bonus on coins or experience and shows its remaining time
 * and starts. A table holds what differs between the two kinds, so the methods look up
 * BonusOf(_type) and need no branches of their own. Initialize shows the state and subscribes to
 * the clock and the click; ClickAsync checks, pays where needed and hands over to StartBuff, which
 * starts the bonus and takes one boost or ticket. UpdateTime replaces the countdown whenever the
 * user, kind or end time may have changed.
 */
#include "ui/shop/passes/AdsBuffButton.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"

namespace {
// Member pointers name the calls on the user that start the bonus and tell its time, so one code
// path serves both kinds.
struct TimedBonus {
  E_DailyTicketId Ticket;
  int32_t BoostItemId;
  E_GlobalConfig RateKey;
  const char* AnalyticsType;
  void (UserDataModel::*Start)(int64_t);
  int64_t (UserDataModel::*SecondsLeft)(DateTime) const;

  Ref<UserDailyTicketModel> Tickets() const { return New<UserDailyTicketUseCase>()->GetModel(int32_t(Ticket)); }
  Ref<UserItemModel> Boosts() const { return New<UserItemUseCase>()->GetModel(BoostItemId); }
  // Boost items and daily tickets each give one start: 2 tickets and 3 boosts make 5.
  int64_t StartsLeft() const { return Tickets()->Current() + Boosts()->Count(); }
};

// The table is indexed by the enum's value, so its rows must keep the order of AdsBuffType, and a
// new kind needs its row here.
const TimedBonus& BonusOf(AdsBuffButton::AdsBuffType type) {
  static constexpr TimedBonus bonuses[] = {
      {E_DailyTicketId::BuffCoin, 1003, E_GlobalConfig::AdsBuffCoinRate, "BuffCoin", &UserDataModel::AddAdsBuffCoin,
       &UserDataModel::GetAdsBuffCoinRemainTimeSec},
      {E_DailyTicketId::BuffExp, 1004, E_GlobalConfig::AdsBuffExpRate, "BuffExp", &UserDataModel::AddAdsBuffExp,
       &UserDataModel::GetAdsBuffExpRemainTimeSec}};
  return bonuses[size_t(type)];
}
}  // namespace

void AdsBuffButton::Initialize(Ref<UserDataModel> user, AdsBuffType type) {
  // Has to come first, as it sets _type, which ShowStarts reads.
  UpdateTime(std::move(user), type);
  ShowStarts();
  // The rate is stored as a fraction: 0.5 is shown as 50%.
  _rate->SetText(Format("{0:N0}%", GlobalConfigMaster::GetFloat(BonusOf(type).RateKey) * 100));
  // Lets Initialize be called again without a second click handler.
  _following.Dispose();
  // Tickets and boosts can change elsewhere, so the count is read afresh each second.
  _following.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { ShowStarts(); }));
  _following.Add(ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { return ClickAsync(); }));
}

void AdsBuffButton::UpdateTime(Ref<UserDataModel> user, AdsBuffType type) {
  _user = std::move(user);
  _type = type;
  // The old countdown goes first so that no two run at once. A bonus that isn't running gets none.
  _countdown.Dispose();
  if (!ShowTime()) return;
  _countdown = Interval(1, Clock::Real).Subscribe(this, [this](int64_t) {
    if (!ShowTime()) _countdown.Dispose();
  });
}

bool AdsBuffButton::ShowTime() {
  const int64_t seconds = (*_user.*BonusOf(_type).SecondsLeft)(App::Ntp()->UtcNow());
  // Less than a whole second left counts as over.
  const bool runs = seconds >= 1;
  _on->SetActive(runs);
  _off->SetActive(!runs);
  if (runs) _remainTime->SetText(ProjectUtil::GetRemainTimeSimple(TimeSpan::FromSeconds(seconds)));
  return runs;
}

void AdsBuffButton::ShowStarts() {
  const int64_t left = BonusOf(_type).StartsLeft(), most = BonusOf(_type).Tickets()->MaxCount();
  // Boosts come on top of the tickets, so the count can pass the maximum: 3 of 3 tickets and 2
  // boosts show a yellow 5/3.
  _current->SetText(Format(left > most ? "<color=yellow>{0}</color>/{1}" : "{0}/{1}", left, most));
}

Task<> AdsBuffButton::ClickAsync() {
  // The on node doubles as the record of whether the bonus runs, as ShowTime last set it.
  if (_isStarting || _on->IsSelfActive()) co_return;
  if (BonusOf(_type).StartsLeft() < 1) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::AdBuffEnd).Forget();
  if (!App::Ntp()->IsCached()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime).Forget();

  // Stays up during the advert, so another tap can't start a second one.
  const FlagScope starting(_isStarting);
  // Holding a boost skips the advert; without one, the bonus starts only if the payment call
  // answers true.
  if (BonusOf(_type).Boosts()->Count() > 0 || co_await New<PayUseCase>(_user)->PayAsync(E_PayType::Ads, 0)) StartBuff();
  PlaySession::NoteAction("Ads");
  IBattleProgress::Current().SaveInPassing().Forget();
}

void AdsBuffButton::StartBuff() {
  const TimedBonus& bonus = BonusOf(_type);
  (*_user.*bonus.Start)(App::Ntp()->UnixTime());
  // Called after the start, as it reads the new remaining time and begins a countdown for it.
  UpdateTime(_user, _type);
  New<UserDataUseCase>()->Update(_user);

  // Boosts are used up before tickets, and one start takes just one of either.
  if (auto boosts = bonus.Boosts(); boosts->Count() > 0) {
    boosts->Remove(1);
    New<UserItemUseCase>()->Update(boosts);
    New<UserLogUseCase>()->UseItem(E_LogEvent::UseBoost, 1, boosts);
  } else {
    const auto tickets = bonus.Tickets();
    tickets->Use();
    New<UserDailyTicketUseCase>()->Update(tickets);
  }
  // Shows the lower count at once, ahead of the next tick.
  ShowStarts();
  App::Firebase()->Event()->ShowAds(bonus.AnalyticsType);
}

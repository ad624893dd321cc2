/*
 * Lists the advert buffs with their level, time and tickets, and lets the player start or level
 * them up. Each row shows one model and ticks until its time runs out; the popup handles the taps.
 * Battles may change while the window is open, so StartAsync and LevelUp look the model up by key
 * in the present battle's manager and bind the row to it again where needed. Activation and
 * level-ups go through that manager, are logged and then saved in passing.
 */
#include "ui/shop/passes/BuffAdsPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BuffAdsManager.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "engine/ui/widgets/Effect.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
// A buff's key is also the id of its daily ticket, so the two must stay matched.
Ref<UserDailyTicketModel> TicketOfBuff(const UserBuffAdsModel& buff) {
  return New<UserDailyTicketUseCase>()->GetModel(buff.Key());
}

/// Those of the running battle, which the window may have seen begin. Null on the way from one to the next.
Ref<BuffAdsManager> PresentBuffs() {
  return BattleManager::IsExist() ? BattleManager::Instance()->BuffManager() : nullptr;
}
}  // namespace

// Free applies at the very beginning only: level 1 with 0 experience is free, while 1 experience
// or level 2 calls for an advert.
bool BuffAdsPopupItem::IsFree(const UserBuffAdsModel& model) { return model.Exp() < 1 && model.Level() < 2; }

// Also run on a row already in use, after a start or when the battle has changed, so it resets
// whatever the last model left behind.
void BuffAdsPopupItem::Initialize(Ref<UserBuffAdsModel> model) {
  _data = std::move(model);
  _levelupFx->SetActive(false);
  _title->SetText(_data->Data()->Name());
  _desc->SetText(_data->Data()->Desc());
  ShowStart();
  ShowLevel();
  for (auto& icon : _icons) UIExtension::LoadCommonIconAsync(icon, _data->Data()->Icon()).Forget();
  // Must follow ShowLevel, which may show the level-up mark; for a buff that isn't running this
  // hides it again.
  SetActiveMark(_data->IsActive(App::Ntp()->UnixTime()));
  ShowTime();

  // Drops the subscriptions to the former model, which would otherwise go on redrawing this row.
  _dispose.Dispose();
  _dispose.Add(_data->OnUpdate().Subscribe(this, [this] { ShowLevel(); }));
  // The first tick with less than a second left marks the row as idle and ends both subscriptions.
  // StartAsync calls Initialize again, which renews them.
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) {
    if (ShowTime() >= 1) return;
    ShowStart();  // it may not be free any more
    SetActiveMark(false);
    _dispose.Dispose();
  }));
}

void BuffAdsPopupItem::ShowStart() {
  const auto ticket = TicketOfBuff(*_data);
  UIExtension::Set(_txtButton, E_Localize::BuffAdsUpgradeFormat, ticket->Current(), ticket->MaxCount());
  _adsButtonRoot->SetActive(!IsFree(*_data));
  UIExtension::SetActive(_txtButtonFree, IsFree(*_data));
  // Tickets limit free starts as well: with none left the button is off in either form.
  _button->SetInteractable(ticket->Current() > 0);
}

void BuffAdsPopupItem::ShowLevel() {
  const bool isMax = _data->IsMaxLevel();
  const int32_t need = _data->Data()->NeedExp();
  UIExtension::SetActive(_levelup, _data->CanLevelUp());
  _txtLevel->SetText(Format("Lv.{0}", _data->Level()));
  // At the top level the bar is full and the numbers vanish. Otherwise 30 of 40 gives 0.75; the
  // casts keep integer division from making that 0.
  _slider->SetValue(isMax ? 1 : float(_data->Exp()) / float(need));
  _txtexp->SetText(isMax ? "" : Format("{0}/{1}", _data->Exp(), need));
}

int64_t BuffAdsPopupItem::ShowTime() {
  const int64_t seconds = _data->GetRemainTime(App::Ntp()->UnixTime());
  _txtRemain->SetText(ProjectUtil::GetRemainTimeSimple(TimeSpan::FromSeconds(seconds)));
  return seconds;
}

void BuffAdsPopupItem::SetActiveMark(bool isRunning) {
  for (auto& effect : _uieffects) effect->SetGrey(isRunning ? 0 : 1);
  _buttonLockMark->SetActive(isRunning);
  // Only hides the mark. Whether a running buff shows it is left to ShowLevel.
  if (!isRunning) UIExtension::SetActive(_levelup, false);
}

Task<> BuffAdsPopupItem::LevelUpAnimation() {
  ShowLevel();
  _desc->SetText(_data->Data()->Desc());
  _levelupFx->SetActive(false);  // so that it plays again
  _levelupFx->SetActive(true);
  co_return;
}

Task<> BuffAdsPopup::ShowAsync(Ref<BuffAdsManager> manager) {
  RowCopies<BuffAdsPopupItem> rows;
  rows.Resize(_template, manager->Models().size());
  for (size_t i = 0; i < rows.Shown().size(); ++i) {
    const Handle<BuffAdsPopupItem> row = rows.Shown()[i];
    row->Initialize(manager->Models()[i]);
    row->OnClick().Subscribe(this, [this, row] { return StartAsync(row); });
    row->OnClickLevelUp().Subscribe(this, [this, row] { LevelUp(*row); });
    // Tied to the row and not to the window, so it ends with the row whose tickets it redraws.
    PlaySession::CurrentUser()->OnNewDay().Subscribe(&*row, [row] { row->ShowStart(); });
  }
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> BuffAdsPopup::StartAsync(Handle<BuffAdsPopupItem> row) {
  Ref<BuffAdsManager> buffs = PresentBuffs();
  if (_isStarting || !buffs) co_return;
  // Taken by key from the present manager, because the row may still hold the model of an earlier
  // battle.
  auto buff = buffs->GetModel(row->Data()->Key());
  if (buff->IsActive(App::Ntp()->UnixTime())) co_return;
  // Start and end are reckoned in network time, so nothing begins without a valid clock.
  if (!App::Ntp()->IsValid()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime).Forget();
  const auto ticket = TicketOfBuff(*buff);
  if (ticket->Current() <= 0) co_return;

  const FlagScope starting(_isStarting);
  // A free start skips the advert. If the advert isn't completed, the method ends here with no
  // ticket used.
  if (!BuffAdsPopupItem::IsFree(*buff) &&
      !co_await New<PayUseCase>(PlaySession::CurrentUser())->PayAsync(E_PayType::Ads, 1)) {
    co_return;
  }
  // The advert may have outlasted its battle.
  const auto present = PresentBuffs();
  // Moves over to the new battle's manager and model if there are any; otherwise the pair from
  // before the advert is kept.
  if (const auto same = present ? present->GetModel(buff->Key()) : nullptr) {
    buffs = present;
    buff = same;
  }
  App::Sound()->PlaySe("se_equip");
  buffs->Activate(buff, ticket);
  New<UserLogUseCase>()->Log(E_LogEvent::BuffAdsActive, {buff->Key(), ticket->Current()});
  // Binds the row to the model just activated, which may be a different object now, and starts its
  // ticking again.
  row->Initialize(buff);
  IBattleProgress::Current().SaveInPassing().Forget();
}

void BuffAdsPopup::LevelUp(BuffAdsPopupItem& row) const {
  const auto buffs = PresentBuffs();
  const auto buff = buffs ? buffs->GetModel(row.Data()->Key()) : nullptr;
  if (!buff || !buff->CanLevelUp()) return;
  App::Sound()->PlaySe("se_upgrade");
  // Done before the level-up, so the row already listens to the right model when its level
  // changes.
  if (buff != row.Data()) row.Initialize(buff);
  buffs->LevelUp(buff);
  New<UserLogUseCase>()->Log(E_LogEvent::BuffAdsLevelup, {buff->Key(), buff->Level()});
  row.LevelUpAnimation().Forget();
  IBattleProgress::Current().SaveInPassing().Forget();
}

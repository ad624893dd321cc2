/*
 * Pays out the cells of one event pass and sells the items that open its paid lines. A claim
 * passes its checks, then an advert if the cell needs one, and marks the cell before the reward is
 * applied, logged and stored. Both a claim and a purchase end in the same change signal, so a
 * subscriber can redraw after either. Two separate flags turn away a second claim or purchase
 * while the first is waiting.
 */
#include "ui/shop/passes/EventPassClaims.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/mission/EventPassMaster.h"
#include "ui/main/PanelManager.h"
#include "ui/shop/ShopProcess.h"

namespace {
void TellOfPass(E_Localize message) { PopupExtension::ShowOk(App::Popup(), message).Forget(); }
}  // namespace

Task<> EventPassClaims::ClaimAsync(EventPassCell cell) {
  const int32_t index = cell.Master->Index, line = cell.ItemIndex;
  if (_isClaiming) co_return;
  // Reads the present points, while the rows keep those of the opening, so a cell still drawn as
  // locked can get past this.
  if (_pass->Point() < cell.Master->NeedPoint) co_return TellOfPass(E_Localize::ErrorEventPassNotEnoughPoint);
  if (cell.NeedsPass() && !_pass->IsHavePassItem(line)) co_return TellOfPass(E_Localize::NeedEventPass);
  if (_pass->IsRewarded(index, line)) co_return;

  // Set before the first wait and cleared on every way out. It also covers the cloud save at the
  // end, so clicks until then are dropped.
  const FlagScope claiming(_isClaiming);
  // The advert comes before the cell is marked: if it fails, the cell stays unclaimed.
  if (cell.NeedsAdvert() && !co_await New<PayUseCase>(PlaySession::CurrentUser())->PayAsync(E_PayType::Ads, 0))
    co_return;
  if (!_pass->Reward(index, line)) co_return;  // meanwhile

  // Fetched once, so that the same list is applied, logged and shown.
  const auto rewards = New<DataRewardGroup>(cell.RewardId())->Rewards();
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rewards);
  New<UserLogUseCase>()->GetItem(E_LogEvent::EventPass, rewards, {_pass->Key(), index, line});
  New<UserEventPassUseCase>()->Update(_pass);
  New<RepositoryStoreLocal>()->UpdateWithSave();  // the reward and its claim together
  _subjectChange.Send();
  PanelManager::Instance()->ShowReward(rewards, "", true).Forget();
  PlaySession::NoteAction(Format("{0} EventPass Reward {1}", _pass->Key(), index));

  if (rewards.Find([](auto& reward) { return bool(reward->TreasureData()); })) {
    co_await IBattleProgress::Current().SaveToCloud();
  } else if (co_await New<DB_UserDataUseCase>()->SaveGains()) {
    // The log is sent only after the gains were saved.
    co_await New<DB_LogUseCase>()->SaveAsync(true, false);
  }
}

// Gives 0 for a pass without a master row; a line other than 1 reads the second id.
int32_t EventPassClaims::ShopIdOf(int32_t line) const {
  const auto& row = _pass->Data()->Master();
  return !row ? 0 : line == 1 ? row->ShopId : row->ShopId2;
}

bool EventPassClaims::IsOnOffer(int32_t line) const {
  const int32_t itemId = line == 1 ? _pass->Data()->PassItemId() : _pass->Data()->PassItemId2();
  return itemId >= 1 && ShopIdOf(line) >= 1 && !_pass->IsHavePassItem(line);
}

Task<> EventPassClaims::BuyAsync(int32_t line) {
  const Ref<DataEventPass> data = _pass->Data();
  const auto row = New<DataShop>(ShopIdOf(line));
  if (_isBuying || !row->Master() || !data->IsReady(App::Ntp()->UnixTimeMs())) co_return;

  if (_pass->IsHavePassItem(line)) co_return _subjectChange.Send();  // a pending purchase has brought it meanwhile
  const FlagScope buying(_isBuying);
  const int32_t warningHours = GlobalConfigMaster::GetInt(E_GlobalConfig::EventPassBuyWarningRemainHour);
  // An end of 0 means there is none, so nothing is asked. With a limit of 24 hours, 23.5 left
  // brings the question and exactly 24 does not.
  const bool endsSoon = data->End() > 0 && (data->EndDate() - App::Ntp()->UtcNow()).TotalHours() < warningHours;
  if (endsSoon && !co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskWarningEventPassBuy)) co_return;
  if (!(co_await ShopProcessBase::Create(row)->ProcessAsync(false)).Success) co_return;

  PlaySession::NoteAction("EventPass Buy");
  IBattleProgress::Current().SaveToCloud().Forget();
  TellOfPass(E_Localize::PassBuyComplete);
  _subjectChange.Send();
}

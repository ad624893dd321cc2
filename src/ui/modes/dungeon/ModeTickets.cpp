/*
 * Reads, spends and earns the tickets of one mode through the item use case, so that counts are
 * looked up anew at each question. Spending changes the item's model, writes it back and logs it;
 * a battle that begins now is also reported to BattleEntry. An advert runs through payment, grant,
 * daily count, save and reward window, in that order.
 */
#include "ui/modes/dungeon/ModeTickets.h"

#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/shop/DailyItemRefillMaster.h"
#include "ui/main/PanelManager.h"

namespace {

Task<> EarnTicketAsync(int32_t itemId, int32_t advertId) {
  // Where the payment fails, this leaves before a ticket is given or an advert is counted.
  if (!co_await New<PayUseCase>(PlaySession::CurrentUser(), false)->PayAsync(E_PayType::Ads, 1)) co_return;
  New<UserItemUseCase>()->Add(itemId, 1);
  // Counted before the save, so that the ticket and the advert that paid for it are saved
  // together.
  PlaySession::CurrentUser()->AddAdCount(advertId);
  co_await IBattleProgress::Current().SaveWhenDue();
  PanelManager::Instance()->ShowReward(New<DataRewardItem>(E_ItemType::Item, itemId, int64_t(1)), "").Forget();
}
}  // namespace

// A need of 0 or less becomes 1, so no battle is free of tickets.
ModeTickets::ModeTickets(int32_t itemId, int32_t needCount, std::optional<int32_t> advertId)
    : _itemId(itemId), _needCount(std::max(1, needCount)), _advertId(advertId) {}

Ref<UserItemModel> ModeTickets::Model() const { return New<UserItemUseCase>()->GetModel(_itemId); }

// An item without a refill row is shown against 1, such as "3/1".
std::string ModeTickets::CountText() const { return Format("{0}/{1}", Model()->Count(), RefillLimit().value_or(1)); }

std::optional<int32_t> ModeTickets::RefillLimit() const {
  auto refill = DailyItemRefillMaster::Get(_itemId);
  return refill ? std::optional(refill->LimitCount) : std::nullopt;
}

void ModeTickets::Take() const {
  auto tickets = Model();
  tickets->Remove(_needCount);
  New<UserItemUseCase>()->Update(tickets);
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseTicket, _needCount, tickets);
}

void ModeTickets::TakeForBattle() const {
  Take();
  BattleEntry::PaidWithItems(_itemId, _needCount);
}

int32_t ModeTickets::AdvertsOfADay() { return GlobalConfigMaster::GetInt(E_GlobalConfig::AdCountMax); }

int32_t ModeTickets::AdvertsLeft() const {
  return _advertId ? AdvertsOfADay() - PlaySession::CurrentUser()->GetAdCount(*_advertId) : 0;
}

// The offer is tested again here, for the button may be pressed after the count has changed.
Task<> ModeTickets::WatchAdvertAsync() const {
  if (_advertId && IsAdvertOffered()) co_await EarnTicketAsync(_itemId, *_advertId);
}

/*
 * Gathers the stateless steps that surround a purchase: noting the action, presenting the goods
 * and drawing a price. ShowPrice first asks ShopProcessBase which row a touch would stand for, and
 * takes both the count and the mark for a shortage from that row.
 */
#include "ui/shop/ShopCounter.h"

#include "base/App.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Palette.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/price/MarkPrice.h"
#include "ui/main/PanelManager.h"

void ShopCounter::NoteAction(const std::string& action, const DataShop& row) {
  PlaySession::NoteAction(action + std::to_string(row.ShopId()));
}

Task<> ShopCounter::ShowGoodsAsync(Handle<Node> parent, Ref<DataShop> row, List<Ref<DataRewardItem>> goods,
                                   bool showTreasureAni) {
  const std::string title = Localize::Get(E_Localize::ShopRewardTitle);
  const Handle<PanelManager> panels = PanelManager::Instance();
  // None or one goes to ShowReward whatever the row says. With three goods and no IsShowMulti, the
  // loop below shows three in turn, each awaited before the next.
  if (goods.size() < 2) co_return co_await panels->ShowReward(parent, goods, title, showTreasureAni);
  if (row->IsShowMulti()) co_return co_await panels->ShowRewardMulti(parent, goods, title, showTreasureAni);
  for (auto& reward : goods) co_await panels->ShowReward(parent, reward, title);
}

ShopProcessBase::Price ShopCounter::ShowPrice(Text& text, const Handle<Image>& ground, const Ref<DataShop>& row) {
  const auto touch = ShopProcessBase::ByTheHandful(row);
  const auto price = ShopProcessBase::PriceOf(*touch);
  const bool takesTickets = row->Master()->TicketId > 0, isMoney = row->PayType() == E_PayType::Purchase;
  if (!price.IsTicket && isMoney) {
    text.SetText(row->LocalizePrice());
  } else {
    const std::string count = std::to_string(price.Count);
    // Say a row takes tickets and otherwise costs 300 gems. With tickets the bare ticket count is
    // shown; without them the label and "300". A row that never takes tickets shows just "300".
    text.SetText(takesTickets && !price.IsTicket ? Localize::Get("BuyConfirmButton") + " " + count : count);
  }
  if (ground) ground->SetColor(price.IsTicket ? Palette::Yes : Palette::Pay);
  MarkShortage(text, *touch);
  return price;
}

void ShopCounter::MarkShortage(Text& price, const DataShop& row) {
  const auto [itemId, count, isTicket] = ShopProcessBase::PriceOf(row);
  // An id of 0 or less names no item that could be counted, and adverts have an id of their own.
  // Both take the branch that looks up no stock.
  const bool isHeld = itemId > 0 && itemId != ConstExtension::ConvertItemId(E_PayType::Ads);
  isHeld ? MarkPrice(price, itemId, count) : MarkPrice(price, true);
}

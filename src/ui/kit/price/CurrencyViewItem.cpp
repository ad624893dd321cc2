/*
 * Fills one pill with an item's icon and amount, then keeps the amount up to date. The form of
 * `Initialize` that takes a currency only finds an item id and goes on through the other form,
 * which sets the number at once. `SetCount` lets it run to a new amount instead. Both colour it by
 * `_originColor`, so an `Initialize` must come before the first `SetCount`.
 */
#include "ui/kit/price/CurrencyViewItem.h"

#include "domain/data/reward/DataItem.h"
#include "domain/userdata/account/CoinCap.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
constexpr Color cappedColor{1, 0.92156863f, 0.015686275f, 1};

bool IsCapped(int32_t itemId, int64_t count) {
  switch (itemId) {
    case Const::ITEM_ID_COIN: return count >= CoinCap();
    case Const::ITEM_ID_ASCEND_POINT: return count >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxAscendPoint);
    default: return false;
  }
}
}  // namespace

void CurrencyViewItem::Initialize(E_PayType currency, int64_t value, bool showPlusButton) {
  const bool isHeld = currency != E_PayType::CoinStage && currency != E_PayType::Ads;
  // An id of 0 falls back to the one that the pill already has, as set by `SetItemIndex`.
  const int32_t itemId = isHeld ? ConstExtension::ConvertItemId(currency) : 0;
  Initialize(New<DataItem>(itemId != 0 ? itemId : _itemIndex, value));
  // Comes last, as the call above hides the button.
  _plusButton->SetActive(showPlusButton);
}

void CurrencyViewItem::Initialize(const Ref<DataItem>& item) {
  // Taken only once: at a later call the text may already be yellow.
  if (!_originColor) _originColor = _easeText->GetColor();
  _itemIndex = item->ItemId();
  UIExtension::SetActive(_static, ConstExtension::ConvertPayType(_itemIndex) == E_PayType::PayGem);
  UIExtension::Set(_static, E_Localize::PayGem);
  UIExtension::LoadIcon(_icon, item);
  _count = item->Count();
  _easeText->SetImmediateValue(double(_count));
  MarkIfFull(item->Count());
  _plusButton->SetActive(false);
}

void CurrencyViewItem::SetCount(int64_t count) {
  // From 100 to 150 it jumps; from 150 to 100 only the number changes.
  const bool isMore = count > std::exchange(_count, count);
  if (_gain && isMore) Jump();
  _easeText->SetValue(double(count));
  MarkIfFull(count);
}

/// Coins may come in at each frame: a jump that has begun goes on.
void CurrencyViewItem::Jump() {
  const float at = _gain->NormalizedTime();
  if (at == 0 || at >= 1) _gain->Play();
}

void CurrencyViewItem::MarkIfFull(int64_t count) {
  _easeText->SetColor(IsCapped(_itemIndex, count) ? cappedColor : *_originColor);
}

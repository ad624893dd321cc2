/*
 * Turns a price row into a list of pay items and checks it against what a player holds. Init
 * rebuilds the list from up to five id and count pairs, and CanPay compares it with the list from
 * GetHasItems, which keeps the same order and length.
 */
#include "domain/data/shop/DataPay.h"

#include "domain/data/reward/DataItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "engine/core/Map.h"
#include "master/define/ConstExtension.h"
#include "master/shop/PayMaster.h"

DataPay::DataPay(Ref<PayMaster> master) { Init(std::move(master)); }

DataPay::DataPay(int32_t id) { Init(PayMaster::Get(id)); }

void DataPay::Init(Ref<PayMaster> master) {
  _master = std::move(master);
  // Init may be called again, so the old items go first; a null row then leaves an empty list, for
  // which CanPay is true.
  _payItems = {};
  if (!_master) return;
  AddPayItem(_master->Index1, _master->Count1);
  AddPayItem(_master->Index2, _master->Count2);
  AddPayItem(_master->Index3, _master->Count3);
  AddPayItem(_master->Index4, _master->Count4);
  AddPayItem(_master->Index5, _master->Count5);
}

void DataPay::AddPayItem(int32_t id, int64_t count) {
  if (id != 0 && count != 0) _payItems.Add(New<DataItem>(id, count));
}

List<Ref<DataItem>> DataPay::GetHasItems(const Ref<UserDataModel>& user) const {
  auto pay = New<PayUseCase>(user);
  List<Ref<DataItem>> held;
  for (auto& item : _payItems)
    held.Add(pay->GetHasItem(ConstExtension::ConvertPayType(item->ItemId()), item->ItemId()));
  return held;
}

/// An item that is named twice must be there for both.
bool DataPay::CanPay(const Ref<UserDataModel>& user) const {
  auto held = GetHasItems(user);
  Map<int32_t, int64_t> needed;
  for (size_t i = 0; i < _payItems.size(); ++i) {
    // The count adds up per item id: with 60 held, pay items of 30 and 50 of the same id pass at
    // 30 and fail at 80.
    int64_t& count = needed.Ensure(_payItems[i]->ItemId());
    count += _payItems[i]->Count();
    if (count > held[i]->Count()) return false;
  }
  return true;
}

/*
 * Goes through the levels in rising order and turns each item paid into a reward, without merging
 * equal items.
 */
#include "domain/data/growth/LevelRefund.h"

#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "master/define/ConstExtension.h"

List<Ref<DataRewardItem>> RefundOfLevels(const DataPayGroup& prices, int32_t first, int32_t last) {
  List<Ref<DataRewardItem>> refund;
  for (int32_t level = first; level <= last; ++level) {
    Ref<DataPay> price = prices.GetLevel(level);
    // The first level without a price ends the refund, so later ones aren't looked at.
    if (!price) break;
    for (auto& item : price->PayItems()) {
      refund.Add(New<DataRewardItem>(item->ItemId(), ConstExtension::ConvertyItemType(item->ItemId()), item->Count()));
    }
  }
  return refund;
}

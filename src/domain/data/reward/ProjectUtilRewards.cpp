#include "domain/data/reward/ProjectUtilRewards.h"

#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "master/define/ItemEnums.h"

namespace {
/// Things stay apart while each still shows the chest that holds it.
bool IsInShownChest(const DataRewardItem& reward) { return reward.TreasureData() && reward.IsShowTreasure(); }

bool AddsUpWith(const DataRewardItem& sum, const DataRewardItem& reward) {
  if (reward.IsClosedChest() || sum.IsClosedChest())
    return reward.ItemType() == sum.ItemType() && reward.ItemId() == sum.ItemId();
  if (IsInShownChest(reward) || IsInShownChest(sum)) return false;
  if (reward.ItemType() == E_ItemType::Skill || reward.ItemType() == E_ItemType::Pet)  // cards
    return reward.ItemType() == sum.ItemType() && reward.ItemId() == sum.ItemId();
  auto item = reward.ConvertDataItem(), summed = sum.ConvertDataItem();
  return item && summed && item->ItemId() == summed->ItemId();
}

/// An item that is seen anyway forgets the pouch in which it came: there is nothing to open.
Ref<DataRewardItem> ForDisplay(const DataRewardItem& reward) {
  if (!reward.IsItemForIcon() || IsInShownChest(reward)) return New<DataRewardItem>(reward);
  return New<DataRewardItem>(reward.ItemType(), reward.ItemId(), reward.ItemValue());
}
}  // namespace

List<Ref<DataRewardItem>> ProjectUtil::Summed(const List<Ref<DataRewardItem>>& rewards) {
  List<Ref<DataRewardItem>> sums, chests;
  for (auto& reward : rewards) {
    auto& kind = reward->IsClosedChest() ? chests : sums;
    if (auto sum = kind.Find([&](auto& sum) { return AddsUpWith(*sum, *reward); })) {
      sum->SetItemValue(sum->ItemValue() + reward->ItemValue());
    } else {
      kind.Add(ForDisplay(*reward));
    }
  }
  sums.AddRange(chests);
  return sums;
}

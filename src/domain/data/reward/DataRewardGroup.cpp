#include "domain/data/reward/DataRewardGroup.h"

#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/define/ConstExtension.h"
#include "master/item/RewardMaster.h"

DataRewardGroup::DataRewardGroup(int32_t rewardId, const Ref<SeedRandom>& seed) {
  for (auto& row : RewardMaster::By<&RewardMaster::GroupKey>(rewardId)) {
    int32_t entries = ConstExtension::ConvertItemType(row->ItemType) == E_ItemType::Treasure ? row->Count : 1;
    for (int32_t i = 0; i < entries; ++i) _rewards.Add(New<DataRewardItem>(row, seed));
  }
  InitDisplay();
}

DataRewardGroup::DataRewardGroup(const List<Ref<CustomItem>>& customItems) {
  for (auto& item : customItems) {
    E_ItemType type = ConstExtension::ConvertItemType(item->ItemType);
    if (item->ItemId == 0 && !ConstExtension::IsCurrencyItemType(type)) continue;
    _rewards.Add(New<DataRewardItem>(item->ItemId, type, item->Count));
  }
  InitDisplay();
}

void DataRewardGroup::InitDisplay() {
  _rewardsForDisplay = _rewards.Where([](auto& reward) { return !reward->TreasureData(); });

  Map<int32_t, Ref<DataRewardItem>> boxes;
  for (auto& reward : _rewards) {
    auto& treasure = reward->TreasureData();
    if (!treasure) continue;
    auto& box = boxes.Ensure(treasure->TreasureId);
    if (!box) {
      box = New<DataRewardItem>(treasure, true);
      box->SetCountForDisplay(0);
      _rewardsForDisplay.Add(box);
    }
    box->SetCountForDisplay(box->ItemValue() + 1);
  }
}

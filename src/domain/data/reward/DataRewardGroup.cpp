/*
 * Turns a reward id or the entries of a gift into a list to grant and a list to show. The grant
 * list is filled through Add, which gives each chest and each piece of equipment an entry of its
 * own. The list to show is derived afterwards, because Summed works on the entries present when it
 * is called.
 */
#include "domain/data/reward/DataRewardGroup.h"

#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "master/item/RewardMaster.h"

DataRewardGroup::DataRewardGroup(int32_t rewardId) {
  for (auto& row : RewardMaster::By<&RewardMaster::GroupKey>(rewardId)) Add(New<DataRewardItem>(row));
  _rewardsForDisplay = ProjectUtil::Summed(_rewards);
}

DataRewardGroup::DataRewardGroup(int32_t rewardId, const Ref<SeedRandom>& seed) : DataRewardGroup(rewardId) {
  for (auto& reward : _rewards) {
    // The chests draw from one generator in list order, so the order of the entries decides what
    // each one holds.
    reward->OpenChest(seed);
    reward->HideTreasure();
  }
  // Replaces the sums made while the chests were still closed. Both lists now hold the same reward
  // objects, so a change to one entry shows in both.
  _rewardsForDisplay = _rewards;
}

DataRewardGroup::DataRewardGroup(const List<Ref<CustomItem>>& customItems) {
  for (auto& item : customItems) {
    if (!item) continue;  // one that the operators have taken out again
    E_ItemType type = ConstExtension::ConvertItemType(item->ItemType);
    if (item->ItemId == 0 && !ConstExtension::IsCurrencyItemType(type)) continue;
    Add(New<DataRewardItem>(item->ItemId, type, item->Count));
  }
  _rewardsForDisplay = ProjectUtil::Summed(_rewards);
}

void DataRewardGroup::Add(const Ref<DataRewardItem>& reward) {
  const E_ItemType type = reward->ItemType();
  if (type != E_ItemType::Treasure && type != E_ItemType::Equip) return _rewards.Add(reward);
  // A count of 3 gives three entries of 1; a count of 0 or less still gives one.
  for (int64_t i = 0; i < std::max<int64_t>(reward->ItemValue(), 1); ++i) {
    _rewards.Add(New<DataRewardItem>(reward->ItemId(), type, 1));
  }
}

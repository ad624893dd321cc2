/*
 * Turns one dungeon row into the items that a clear or a defeat pays. The outcome first becomes a
 * progress, taken from the kills or from the boss's lost health, and MakeRewards uses it to place
 * the counts between the row's minimum and maximum before it adds the drop. What needs no outcome,
 * such as the ticket and the list for display, is built once in the constructor.
 */
#include "domain/data/world/DataDungeonBattle.h"

#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/Numbers.h"
#include "engine/core/Vector.h"
#include "master/define/ItemEnums.h"
#include "master/mode/DungeonBattleMaster.h"

namespace {
List<Ref<DataRewardItem>> DungeonItems(const DungeonBattleMaster& row, int32_t count, int32_t count2) {
  List<Ref<DataRewardItem>> items{New<DataRewardItem>(E_ItemType::Item, row.RewardItemId, count)};
  if (row.RewardItemId2 > 0) items.Add(New<DataRewardItem>(E_ItemType::Item, row.RewardItemId2, count2));
  return items;
}
}  // namespace

// The other members read _master, so it has to stay the first one declared in the class. Without a
// display group the row's own items stand in with count 0.
DataDungeonBattle::DataDungeonBattle(Ref<DungeonBattleMaster> master)
    : _master(std::move(master)),
      _rewardsForDisplay(_master->RewardDisplay >= 1 ? New<DataRewardGroup>(_master->RewardDisplay)->RewardsForDisplay()
                                                     : DungeonItems(*_master, 0, 0)),
      _entryItem(New<DataItem>(_master->EntryItem, 0)),
      _clearDrop(DataDrop::TryCreate(_master->ClearDropKey)),
      _failDrop(DataDrop::TryCreate(_master->FailDropKey)) {}

int32_t DataDungeonBattle::GroupKey() const { return _master->GroupKey; }

int32_t DataDungeonBattle::Index() const { return _master->Index; }

// Where the row does not count kills, a clear is full progress and pays the maximum.
List<Ref<DataRewardItem>> DataDungeonBattle::GetClearReward(int32_t monsterKill) const {
  return MakeRewards(_master->CheckRewardType != 0 ? KillProgress(monsterKill) : 1.0f, _clearDrop);
}

List<Ref<DataRewardItem>> DataDungeonBattle::GetGameOverReward(float remainBossHp, int32_t monsterKill) const {
  if (_master->CheckRewardType != 0) return MakeRewards(KillProgress(monsterKill), _failDrop);
  float least = DataCharacterExtension::ConvertIntToRate(_master->RewardCheckMin);
  float most = DataCharacterExtension::ConvertIntToRate(_master->RewardCheckMax);
  // Measures the damage done: with 0.4 of the health left and limits that convert to 0.2 and 1.0,
  // progress is (0.6 - 0.2) / 0.8 = 0.5.
  return MakeRewards(InverseLerp(least, most, 1 - remainBossHp), _failDrop);
}

float DataDungeonBattle::KillProgress(int32_t monsterKill) const {
  return InverseLerp(float(_master->RewardCheckMin), float(_master->RewardCheckMax), float(monsterKill));
}

List<Ref<DataRewardItem>> DataDungeonBattle::MakeRewards(float progress, const Ref<DataDrop>& drop) const {
  // Progress 0.5 between 10 and 30 gives 20.
  auto between = [&](int32_t min, int32_t max) { return RoundEven(Lerp(float(min), float(max), progress)); };
  auto rewards = DungeonItems(*_master, between(_master->RewardMin, _master->RewardMax),
                              between(_master->RewardMin2, _master->RewardMax2));
  if (!drop) return rewards;

  DataDrop::DropResult dropped = drop->Drop();
  rewards.AddRange(dropped.Items);
  for (auto& treasure : dropped.Treasures) rewards.Add(New<DataRewardItem>(treasure, true));
  return rewards;
}

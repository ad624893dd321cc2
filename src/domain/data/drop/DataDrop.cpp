/*
 * Rolls a group of drop rows into treasures and items, and turns both into rewards. Drop takes the
 * rows in shuffled order and hands each to RollInto, which adds to the common result and tells
 * whether the row gave anything. That answer closes the row's stage for those that follow.
 */
#include "domain/data/drop/DataDrop.h"

#include <algorithm>
#include <vector>

#include "domain/data/drop/DataRandomRule.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"
#include "master/item/DropMaster.h"

DataDrop::DataDrop(int32_t groupid) : _groupId(groupid), _masters(DropMaster::By<&DropMaster::GroupKey>(groupid)) {}

Ref<DataDrop> DataDrop::TryCreate(int32_t groupid) { return groupid >= 1 ? New<DataDrop>(groupid) : nullptr; }

DataDrop::DropResult DataDrop::Drop() const {
  // A copy, so that shuffling leaves the order of the group's own rows alone.
  std::vector<Ref<DropMaster>> rows = _masters.Items();
  Random::Shared().Shuffle(rows);

  DropResult result;
  std::vector<int32_t> paidStages;
  for (auto& row : rows) {
    // A row that gives nothing leaves its stage open. If two rows share stage 1 and the first
    // misses, the second is rolled; if the first pays, the second is skipped. Without the shuffle
    // the earlier row would be favored each time.
    if (std::ranges::find(paidStages, row->Stage) != paidStages.end()) continue;
    if (RollInto(result, *row)) paidStages.push_back(row->Stage);
  }
  return result;
}

DataDrop::DropResult DataDrop::Drop(const Ref<DropMaster>& master) {
  DropResult result;
  if (master) RollInto(result, *master);
  return result;
}

List<Ref<DataRewardItem>> DataDrop::Roll(const Ref<DataDrop>& drop) {
  return (drop ? drop->Drop() : DropResult()).ToRewards();
}

List<Ref<DataRewardItem>> DataDrop::DropResult::ToRewards() const {
  auto rewards = Treasures.Select([](auto& treasure) {
    return New<DataRewardItem>(treasure, E_ItemType(treasure->ItemType) == E_ItemType::Equip);
  });
  rewards.AddRange(Items);
  return rewards;
}

bool DataDrop::RollInto(DropResult& result, const DropMaster& row) {
  if (row.DropProb == 0) return false;
  DataRandomRule rule("Drop");
  // Where the rule has no rows, the count is the maximum.
  int32_t count = rule.IsValid() ? rule.ChoiceCount(row.TreasureCountMin, row.TreasureCountMax) : row.TreasureCountMax;

  if (row.DropType == "Treasure") {
    int32_t hits = 0;
    // Each treasure has its own roll, so the count is only an upper limit: 5 tries give from 0 to
    // 5 hits.
    for (int32_t i = 0; i < count; ++i) hits += Random::Shared().Chance(row.DropProb);
    if (hits == 0) return false;
    auto treasures = TreasureGenerateSystem::GenerateByGroupId(row.TreasureGroupId, hits);
    result.Treasures.AddRange(treasures);
    return !treasures.empty();
  }

  // Unless this setting is 1, an item row with any chance but 0 gives its items for certain. The
  // roll, where there is one, decides on the whole count at once.
  bool hasChance = GlobalConfigMaster::GetInt(E_GlobalConfig::DataDropBugFix) == 1;
  if (hasChance && !Random::Shared().Chance(row.DropProb)) return false;
  result.Items.Add(New<DataRewardItem>(row.TreasureGroupId, ConstExtension::ConvertItemType(row.DropType), count));
  return true;
}

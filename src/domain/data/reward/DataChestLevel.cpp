/*
 * Finds a chest's level from its experience. The constructor sorts the rows, builds the level
 * table and calls `UpdateExp`, which sets the progress and current row that the getters read.
 */
#include "domain/data/reward/DataChestLevel.h"

#include "master/item/ChestLevelMaster.h"
#include "master/text/Localize.h"

DataChestLevel::DataChestLevel(int32_t key, int64_t exp)
    : _masters(ChestLevelMaster::By<&ChestLevelMaster::GroupKey>(key).Copy()), _key(key) {
  // `First` and `Last` serve as the lowest and highest level, so the order matters.
  _masters.SortBy([](auto& row) { return row->Level; });
  std::vector<int32_t> totals;
  for (auto& row : _masters) totals.push_back(row->Exp);
  if (totals.size() >= 2) _levelTable.emplace(totals);
  UpdateExp(exp);
}

void DataChestLevel::UpdateExp(int64_t exp) {
  // Leaves the progress zeroed and `_current` null, which the getters turn into 0 or empty text.
  if (!IsValid()) return;
  // A single row has no span to climb, so it counts as full.
  _progress = _levelTable ? _levelTable->Calculate(exp) : LevelTable::Result{uint32_t(MaxLevel()), 1, 0, 0};
  _current = RowOf(Level());
  if (!_current) _current = _masters.Last();
}

int32_t DataChestLevel::MaxLevel() const { return IsValid() ? _masters.Last()->Level : 0; }

int32_t DataChestLevel::TreasureGroupId() const { return _current ? _current->TreasureGroupId : 0; }

int32_t DataChestLevel::ShareLevelKey() const { return _current ? _current->ShareLevelKey : 0; }

int32_t DataChestLevel::GetChestIdByLevel(int32_t level) const {
  if (!IsValid()) return 0;
  auto row = RowOf(level);
  // With levels 1 to 10, asking for 11 gives the group of level 1.
  return (row ? row : _masters.First())->TreasureGroupId;
}

std::string DataChestLevel::Name() const {
  return _current ? Localize::WithArgs(Localize::Get(_current->NameKey), Level()) : "";
}

std::string DataChestLevel::Tip() const { return _current ? Localize::Get(_current->TipKey) : ""; }

Ref<ChestLevelMaster> DataChestLevel::RowOf(int32_t level) const {
  return _masters.Find([level](auto& row) { return row->Level == level; });
}

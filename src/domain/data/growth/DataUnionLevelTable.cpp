/*
 * Answers a level with a number, either from a curve or from the rows of a group, as the
 * constructor chose. `GetLevel` hides the difference and cuts the value, and both kinds of totals
 * are built on it, held within 32 bits.
 */
#include "domain/data/growth/DataUnionLevelTable.h"

#include <limits>

#include "master/ProjectUtil.h"
#include "master/define/E_UnionTable.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/growth/UnionLevelTableMaster.h"

namespace {

constexpr int32_t LargestTableValue = std::numeric_limits<int32_t>::max();

int32_t CutToZeros(int32_t value, int32_t zeroCount) {
  // 10^10 doesn't fit into 32 bits, and any 32-bit value cut to a multiple of it is 0.
  if (zeroCount > 9) return 0;
  int32_t unit = 1;
  for (int32_t i = 0; i < zeroCount; ++i) unit *= 10;
  // Integer division drops the rest: 1987 with two zeros becomes 1900, and -1987 becomes -1900.
  return value / unit * unit;
}

int32_t AddWithinRange(int32_t total, int64_t value) {
  // `value` is 64 bits wide, so the sum can't overflow before it is clamped.
  return int32_t(std::clamp<int64_t>(total + value, std::numeric_limits<int32_t>::min(), LargestTableValue));
}

}  // namespace

DataUnionLevelTable::DataUnionLevelTable(const Ref<UnionLevelTableMaster>& master, int32_t zeroCount)
    : _zeroCount(zeroCount) {
  if (!master) return;
  _maxLevel = master->MaxLevel;
  _min = master->Min;
  _max = master->Max;
  _pow = master->PowRate;
  _isValid = true;
}

DataUnionLevelTable::DataUnionLevelTable(const std::string& key, int32_t zeroCount)
    : DataUnionLevelTable(UnionLevelTableMaster::Get(key), zeroCount) {}

DataUnionLevelTable::DataUnionLevelTable(E_UnionTable table, int32_t zeroCount)
    : DataUnionLevelTable(ToText(table), zeroCount) {}

// The curve's numbers, `MaxLevel` among them, stay 0 for a group.
DataUnionLevelTable::DataUnionLevelTable(int32_t groupId, int32_t zeroCount)
    : _zeroCount(zeroCount),
      _isSimpleMode(true),
      _simpleList(SimpleLevelTableMaster::By<&SimpleLevelTableMaster::GroupKey>(groupId)) {
  _isValid = !_simpleList.empty();
}

int32_t DataUnionLevelTable::GetLevel(int32_t level) const {
  if (!_isSimpleMode)
    return CutToZeros(ProjectUtil::GetLevelDesign(1, level, _maxLevel, _min, _max, _pow, 1.0f), _zeroCount);
  auto row = RowOf(level);
  // The largest number is cut as well: with two zeros it is 2147483600.
  return CutToZeros(row ? row->Value : LargestTableValue, _zeroCount);
}

int32_t DataUnionLevelTable::CustomAt(int32_t level) const {
  auto row = RowOf(level);
  return row ? CutToZeros(row->Custom1, _zeroCount) : 0;
}

Ref<SimpleLevelTableMaster> DataUnionLevelTable::RowOf(int32_t level) const {
  Ref<SimpleLevelTableMaster> highest;
  if (!_isSimpleMode) return highest;
  for (auto& row : _simpleList) {
    // A gap is answered by the highest row too: with rows for 1, 2 and 5, level 3 gets row 5. The
    // whole list is searched, so the rows need no order.
    if (row->Level == level) return row;
    if (!highest || row->Level >= highest->Level) highest = row;
  }
  return highest;
}

int32_t DataUnionLevelTable::Sum(int32_t end) const {
  if (!_isValid || end < 1) return 0;
  // All levels above a group's highest are worth the same, and a record from outside may name any of them.
  const auto last = RowOf(end);
  // Only listed levels are added one by one. If a group ends at 10 and `end` is 1000, ten values
  // are summed and the other 990 are a single product. For a curve `listed` is `end`, and the
  // product is 0.
  const int32_t listed = last ? std::min(last->Level, end) : end;
  int32_t total = 0;
  for (int32_t level = 1; level <= listed && total < LargestTableValue; ++level) {
    total = AddWithinRange(total, GetLevel(level));
  }
  return AddWithinRange(total, int64_t(end - listed) * GetLevel(end));
}

std::vector<int32_t> DataUnionLevelTable::GetTotalTable(int32_t count, int32_t zeroCount) const {
  std::vector<int32_t> totals;
  int32_t total = 0;
  for (int32_t level = 1; level <= count; ++level) {
    total = AddWithinRange(total, CutToZeros(GetLevel(level), zeroCount));
    // Place 0 holds level 1, unlike in `RunningTotals`, where place 0 stands for level 0.
    totals.push_back(total);
  }
  return totals;
}

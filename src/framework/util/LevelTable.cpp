/*
 * Finds the level of an amount of experience by the first total above it.
 */
#include "framework/util/LevelTable.h"

#include <algorithm>
#include <stdexcept>

namespace {
std::vector<LevelTable::Table> ToTable(const std::vector<int32_t>& totals) {
  std::vector<LevelTable::Table> table;
  for (int32_t total : totals) table.push_back({uint32_t(table.size() + 1), uint32_t(total)});
  return table;
}
}  // namespace

LevelTable::LevelTable(std::vector<Table> table) : _table(std::move(table)) {
  if (_table.size() < 2) throw std::invalid_argument("a level table needs two levels at least");
}

LevelTable::LevelTable(const std::vector<int32_t>& totals) : LevelTable(ToTable(totals)) {}

LevelTable::Result LevelTable::Calculate(int64_t exp) const {
  if (exp >= int64_t(MaxExp())) return {MaxLevel(), 1, 0, 0};
  // There is such an entry, as the exit above leaves only amounts below the last total but one.
  auto level = std::ranges::find_if(_table, [=](const Table& entry) { return int64_t(entry.TotalExp) > exp; });
  uint32_t start = level == _table.begin() ? 0 : std::prev(level)->TotalExp;
  // Totals of 100, 250 and 400 with 120 gathered give level 2, with 20 of 150 done.
  uint32_t span = level->TotalExp - start, have = uint32_t(exp) - start;
  return {level->Level, float(have) / float(span), have, span};
}

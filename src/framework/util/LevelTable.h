#pragma once
#include <cstdint>
#include <vector>

/// Turns experience into levels.
class LevelTable {
public:
  struct Table {
    uint32_t Level;
    uint32_t TotalExp;  ///< With which the level ends, counted from the start.
  };
  struct Result {
    uint32_t Level;
    float Rate;     ///< How much of the level is done, 0 to 1.
    uint32_t Exp;   ///< Gathered within the level …
    uint32_t Span;  ///< … of this much. Both are 0 at the highest level.
  };

  /// Needs two entries at least. The last level begins where the one before it ends; its own total means nothing.
  explicit LevelTable(std::vector<Table> table);
  /// The totals of the levels from 1 on.
  explicit LevelTable(const std::vector<int32_t>& totals);

  uint32_t MaxLevel() const { return _table.back().Level; }
  uint32_t MaxExp() const { return _table[_table.size() - 2].TotalExp; }
  Result Calculate(int64_t exp) const;

private:
  std::vector<Table> _table;
};

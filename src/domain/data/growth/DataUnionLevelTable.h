#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/List.h"

enum class E_UnionTable : int32_t;
struct SimpleLevelTableMaster;
struct UnionLevelTableMaster;

/// A value for each level: a curve of `UnionLevelTableMaster`, or the rows of one group of `SimpleLevelTableMaster`.
/// A zero count of n cuts values towards zero to a multiple of 10^n. A curve without a row is 0 everywhere.
class DataUnionLevelTable : public Object {
public:
  DataUnionLevelTable(const Ref<UnionLevelTableMaster>& master, int32_t zeroCount);
  DataUnionLevelTable(const std::string& key, int32_t zeroCount);
  DataUnionLevelTable(E_UnionTable table, int32_t zeroCount);
  DataUnionLevelTable(int32_t groupId, int32_t zeroCount);

  int32_t MaxLevel() const { return _maxLevel; }
  int32_t Min() const { return _min; }
  int32_t Max() const { return _max; }
  float Pow() const { return _pow; }
  bool IsValid() const { return _isValid; }

  /// Curves go on rising above `MaxLevel`; a group answers a level it lacks with its highest one. A group without rows
  /// gives the largest number.
  int32_t GetLevel(int32_t level) const;
  /// The second value of a group; 0 where there is none.
  int32_t CustomAt(int32_t level) const;

  /// What the levels 1 to `end` have cost, for paying it back: 0 where the table is missing. Sums stop at the largest
  /// number.
  int32_t Sum(int32_t end) const;
  /// The running totals of the levels 1 to `count`; each value is cut to the table's zero count and to this one.
  std::vector<int32_t> GetTotalTable(int32_t count, int32_t zeroCount = 0) const;

  /// Place n holds what the levels up to n cost. Whoever prices by this table goes on with it, so that many levels
  /// aren't summed anew at each purchase. `floor` tells apart how the prices are cut.
  std::vector<int64_t>& RunningTotals(int32_t floor) const {
    return _runningTotals.try_emplace(floor, 1, 0).first->second;
  }

private:
  Ref<SimpleLevelTableMaster> RowOf(int32_t level) const;

  int32_t _maxLevel = 0, _min = 0, _max = 0;
  float _pow = 0;
  bool _isValid = false;
  int32_t _zeroCount;
  bool _isSimpleMode = false;
  List<Ref<SimpleLevelTableMaster>> _simpleList = nullptr;
  mutable std::map<int32_t, std::vector<int64_t>> _runningTotals;
};

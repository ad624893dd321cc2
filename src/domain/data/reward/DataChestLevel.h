#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "framework/util/LevelTable.h"

struct ChestLevelMaster;

/// The level that a summoning chest has with so much experience, and what it draws from there. A key without rows gives
/// an invalid chest, whose numbers are 0 and whose texts are empty.
class DataChestLevel : public Object {
public:
  DataChestLevel(int32_t key, int64_t exp);

  bool IsValid() const { return !_masters.empty(); }
  int32_t Key() const { return _key; }
  int32_t Level() const { return int32_t(_progress.Level); }
  int32_t MaxLevel() const;
  /// Within the present level; both are 0 at the last one, and the rate is 1.
  int32_t CurrentExp() const { return int32_t(_progress.Exp); }
  int32_t NeedExp() const { return int32_t(_progress.Span); }
  float ExpRate() const { return _progress.Rate; }

  int32_t TreasureGroupId() const;
  /// From 1 on: the chest whose level counts for this one's draws.
  int32_t ShareLevelKey() const;
  /// The treasure group of a level; that of the lowest where there is no such level.
  int32_t GetChestIdByLevel(int32_t level) const;
  std::string Name() const;
  std::string Tip() const;

  void UpdateExp(int64_t exp);

private:
  Ref<ChestLevelMaster> RowOf(int32_t level) const;

  List<Ref<ChestLevelMaster>> _masters;
  int32_t _key;
  std::optional<LevelTable> _levelTable;  // none for a chest with a single level
  LevelTable::Result _progress{};
  Ref<ChestLevelMaster> _current;
};

#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Ref.h"

class DataEquip;
class DataItem;

/// A drop that is planned for one enemy of a wave.
struct DropInfo : Record {
  int32_t WaveIndex = 0, EnemyIndex = 0;
  int32_t ItemType = 0;  ///< 0 equipment, 1 an item.
  int32_t ItemId = 0;
  int32_t ItemValue = 0;  ///< The level of equipment.
  FIELDS(WaveIndex, EnemyIndex, ItemType, ItemId, ItemValue)

  bool IsDrop(int32_t wave, int32_t enemyIndex) const { return wave == WaveIndex && enemyIndex == EnemyIndex; }
  // Null where it is of the other type.
  Ref<DataItem> GetDataItem() const;
  Ref<DataEquip> GetDataEquip() const;
};

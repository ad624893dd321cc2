#pragma once
#include "engine/core/List.h"

class IRandom;
struct TreasureProbTableMaster;
struct UserTreasureEntity;

/// Draws treasures: a table from the group, a row from the table, the seed of its content, and its count where the row
/// leaves that open, in this order.
struct TreasureGenerateSystem {
  /// Null where the group has nothing to draw. Without a source the draws are unseeded.
  static Ref<UserTreasureEntity> GenerateByGroupId(int32_t treasureGroupId, Ref<IRandom> random);
  static List<Ref<UserTreasureEntity>> GenerateByGroupId(int32_t treasureGroupId, int32_t count);

private:
  static Ref<TreasureProbTableMaster> PickByGroupKey(int32_t groupKey, IRandom& random);
};

#pragma once
#include "engine/core/Object.h"

class UserChestLevelModel;

/// What a kind of chest draws from just now. Draws and the windows that tell their odds both ask here.
struct ChestDraw {
  explicit ChestDraw(int32_t key);

  /// Stores it for the chest, and for the one whose level it shares.
  void AddExp(int64_t exp) const;

  Ref<UserChestLevelModel> Chest;
  Ref<UserChestLevelModel> Shared;  ///< Null where it goes by its own level.
  bool IsFirst = false;             ///< The player's first skill chests have a group of their own.
  int32_t Level = 0, TreasureGroupId = 0;
};

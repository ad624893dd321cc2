#pragma once
#include "engine/core/List.h"
#include "engine/core/Task.h"

class Node;
struct UserTreasureEntity;

/// The windows for what the player has earned in a battle. Each call ends when the last of them has closed.
struct EarnedRewards {
  /// A panel for each level above `preLevel`, whose rewards are granted already; then what has opened is announced.
  static Task<> ShowUserLevelUp(int32_t preLevel, int32_t currentLevel, Handle<Node> root = {});
  /// Opens, grants, saves and shows those of the treasures that the player still holds.
  static Task<> RewardTreasure(List<Ref<UserTreasureEntity>> treasures);
};

#pragma once
#include <functional>

#include "engine/core/Task.h"

class UserMissionModel;

/// Where the button of a mission that isn't complete takes the player.
struct MissionGuide {
  /// Ends when the way has been shown. True where the list of missions should close for it. What is done on the field
  /// is shown there, so `bareField` is called first: whoever covers the field goes.
  static Task<bool> MoveAsync(Ref<UserMissionModel> mission, std::function<void()> bareField = [] {});
  static void ShowFarmingDungeon();
  /// On the hero page, where a sign points at it.
  static Task<> ShowEquipSlot(int32_t slot);
};

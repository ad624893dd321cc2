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

  // What features show to somebody whom a mission sends to them. Each names its own where it registers its types; a way
  // that has none ends at the feature's tab or button.
  static inline std::function<void(int32_t slot)> HintAtEquipSlot;
  static inline std::function<void()> HintAtVarkel, HintAtHeroSelect, HintAtPets, HintAtEquipDraw, HintAtSkillDraw;
};

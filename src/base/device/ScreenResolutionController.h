#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Vector.h"

class Box;

ENUM(ResolutionType, Low, Middle, High)

/// Draws the game with one of three heights, in the screen's own proportions.
struct ScreenResolutionController {
  static constexpr int32_t LowResolutionHeight = 1080, MiddleResolutionHeight = 1440, HighResolutionHeight = 1920;

  /// Applies the player's choice; a screen taller than the highest resolution always gets that one.
  static void Initialize();
  static void UpdateResolution(ResolutionType type);
  static void UpdateResolutionFromHeight(float newHeight);
  /// The screen's size at the first use of this class.
  static Vec2 GetDefaultResolution();
  /// What a box covers, in pixels of the default resolution and counted from the upper left corner.
  static Rect ToScreenRect(const Box& rect);
};

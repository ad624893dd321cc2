#pragma once
#include "engine/core/Easing.h"
#include "engine/core/Enum.h"

/// Where an entry comes to stand when a list scrolls to it. `ClosestContentsRect`: just inside the window, and where it
/// begins inside already, nothing moves. `TopLeft`: at the window's beginning.
ENUM(ScrollSnapMode, ClosestContentsRect, TopLeft)

struct ScrollSnapOptions {
  ScrollSnapMode Mode = ScrollSnapMode::ClosestContentsRect;
  float SnapDuration = 0;  ///< Seconds of the real clock; 0 is at once.
  Easing EaseType = Easing::OutQuad;
};

#pragma once
#include <functional>

#include "engine/ui/lists/CellStrip.h"

/// What the cells of a carousel share. Games derive from it to add more.
struct CarouselContext : Object {
  int32_t SelectedIndex = -1;  ///< -1 until the first selection.
  /// A cell calls it when the player has pressed it.
  std::function<void(StripCell&)> OnPressedCell;
};

#pragma once
#include <functional>

#include "engine/ui/lists/CellStrip.h"

/// What the cells of a carousel share. Games derive from it to add more.
class CarouselContext : public Object {
public:
  /// -1 until the first selection.
  int32_t SelectedIndex() const { return _selectedIndex; }
  /// Tells the one handler or the other.
  void SetSelectedIndex(int32_t index) {
    auto& handler = std::exchange(_selectedIndex, index) == index ? OnSelectedIndexUnchanged : OnSelectedIndexChanged;
    if (handler) handler(index);
  }

  /// A cell calls it when the player has pressed it.
  std::function<void(StripCell&)> OnPressedCell;
  std::function<void(int32_t)> OnSelectedIndexChanged, OnSelectedIndexUnchanged;

private:
  int32_t _selectedIndex = -1;
};

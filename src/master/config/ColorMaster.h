#pragma once
#include "framework/master/MasterBase.h"

/// Colours of names in the chat by league rank; the first row whose range holds the rank counts.
struct ColorMaster : MasterBase<int32_t, ColorMaster> {
  int32_t pid = 0;
  std::string Key;
  int32_t Min = 0, Max = 0;  ///< League rank range, both inclusive
  std::string Color;  ///< Colour of the sender's name in a chat line, a rich-text colour value such as "#ffffffff"
  FIELDS(pid, Key, Min, Max, Color)
};

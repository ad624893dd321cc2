#pragma once
#include "engine/core/Object.h"

/// What a smith has made, and whether the player likes it.
struct SmithWork : Object {
  const char *Icon, *Name, *Smith;
  uint32_t Grade;  ///< The colour of its cell.
  int32_t Number;
  bool IsLiked = false;
};

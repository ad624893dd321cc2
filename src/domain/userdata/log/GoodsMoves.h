#pragma once
#include "engine/core/Subject.h"

/// So many of a good have come to the player, or gone. Each model and store that gives or takes tells it at once, also
/// where a working copy is never stored: what is stored must be the sum of all that was told since the login.
struct GoodsMove {
  const char* Good;
  int32_t Id;  ///< Of the item or skill; 0 where there is one balance.
  int64_t Count;
};

Subject<GoodsMove>& GoodsMoves();
inline void TellMove(const char* good, int64_t count, int32_t id = 0) {
  if (count != 0) GoodsMoves().Send({good, id, count});
}

#pragma once
#include "engine/core/Fields.h"

/// A numbered pair of heroes, by their uids.
struct UserTeamEntity : Record {
  int32_t Index = 0;
  uint32_t Main = 0, Sub = 0;
  FIELDS(Index, Main, Sub)
};

#pragma once
#include "engine/core/Enum.h"

/// `New` is what the server hands to a new account. `FirstWorld` has cleared world 1 with the gear that this brings.
/// `Late` has every hero, skill and pet, runes, 950 pieces of equipment and ten ascensions behind it.
ENUM(E_SamplePlayer, New, FirstWorld, Late)

/// Players for tests, the gallery and benchmarks. They are played together through the use cases from the present
/// tables, so that they follow every change of rules and content.
struct SamplePlayers {
  static constexpr int32_t LatePieces = 950, LateAscensions = 10;

  /// Replaces what `App::Repository()` holds, and saves it on the device. No session may be open meanwhile.
  static void Make(E_SamplePlayer player);
};

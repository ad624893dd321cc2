#pragma once
#include <cstdint>
#include <string>

/// The player of this device as the boards name and show them.
struct Ranker {
  /// Empty without an account.
  static std::string Uid();
  static std::string Nick();
  /// Whether boards show the hero whose looks the player has chosen, rather than the one in play.
  static bool ShowsAppearance();
  /// By the stored account; 0 where it has no hero.
  static int32_t StoredHeroId(bool prefersAppearance);
  /// By the running battle, which may be ahead of the stores.
  static int32_t ShownHeroId();
};

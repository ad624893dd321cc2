#pragma once

/// The player and the rules.
struct Domain {
  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();
};

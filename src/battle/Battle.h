#pragma once

/// The field, which knows no window.
struct Battle {
  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();
};

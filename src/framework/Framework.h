#pragma once

/// Windows and widgets that all screens share.
struct Framework {
  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();
};

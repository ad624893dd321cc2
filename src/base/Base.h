#pragma once

/// Clock, sound, pools and formats, on which the whole game stands.
struct Base {
  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();
};

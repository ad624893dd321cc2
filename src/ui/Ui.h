#pragma once

/// Screens and windows.
struct Ui {
  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();
};

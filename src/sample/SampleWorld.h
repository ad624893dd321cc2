#pragma once

class PopupManager;

/// A battle that plays by itself and windows over it: what engine and framework can do, all at once. It is what the
/// game shows until it has scenes of its own.
struct SampleWorld {
  static void Open();
  static PopupManager& Popups();
};

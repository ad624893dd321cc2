#pragma once

#include "engine/core/Ref.h"

class PopupManager;
class SampleCloud;

/// A battle that plays by itself and windows over it: what engine and framework can do, all at once. It is what the
/// game shows until it has scenes of its own.
struct SampleWorld {
  /// Without a cloud the tables come straight from the folder where the build leaves them.
  static void Open(Ref<SampleCloud> cloud = nullptr);
  /// In the running game, in place of its present scene.
  static void Enter();
  static void RegisterTypes();
  static PopupManager& Popups();
};

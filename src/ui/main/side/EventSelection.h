#pragma once
#include "engine/core/Task.h"

class BattleUI;

/// The two event buttons, which offer the passes and the timed challenges that run.
struct EventSelection {
  static void Wire(BattleUI& ui);
  static bool IsExistEvent(const BattleUI& ui);
  /// Marks the buttons while there is a limited pass that was never opened, or a challenge that was never played.
  static void CheckEventNew(const BattleUI& ui);
  static Task<> ShowEventPassSelect();
};

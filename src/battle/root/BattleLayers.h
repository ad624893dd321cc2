#pragma once

struct BattleLayers {
  /// Tells the present physics which of the game's layers touch each other. Triggers of the stage, such as gimmicks,
  /// drops and zones, lie on "Default", which meets all that moves.
  static void SetMeetings();
};

#pragma once
#include <functional>

class BattleUI;
class UserChallengeModel;
class UserEventPassModel;

/// The two event buttons, which offer the passes and the timed challenges that run.
struct EventSelection {
  // Their features name these where they register their types. A kind without one isn't offered.
  static inline std::function<Task<>(Ref<UserEventPassModel>)> OpenPass;

  static void Wire(BattleUI& ui);
  static bool IsExistEvent(const BattleUI& ui);
  /// Marks the buttons while there is a limited pass that was never opened, or a challenge that was never played.
  static void CheckEventNew(const BattleUI& ui);
  static Task<> ShowEventPassSelect(Handle<BattleUI> ui);
};

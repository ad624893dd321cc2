#pragma once
#include "engine/core/Handle.h"

class BattleManager;

/// Where a battle stands. It goes from phase to phase, and begins anew with each stage of its scene.
enum class BattlePhase {
  Preparing,  ///< Until everybody on the field begins to act.
  Fighting,
  Ending,     ///< Cleared, lost or given up, and being settled.
  Moving,     ///< On the way to another stage or battle. Nothing on the field acts any more.
  Departing,  ///< The same, to a battle that has been paid for: it goes before other moves.
  Left        ///< Another scene is on its way, whoever asked for it.
};

/// Given to whoever takes a battle into a phase; false where it was as far already. To be asked after each wait: it is
/// true until the battle goes on to another phase.
class BattleTurn {
public:
  explicit operator bool() const;

private:
  friend class BattleManager;

  Handle<BattleManager> _battle;
  int32_t _number = 0;
};

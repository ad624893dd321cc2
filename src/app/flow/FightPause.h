#pragma once
#include <string>

#include "engine/core/Handle.h"
#include "engine/core/Subject.h"

class BattleManager;
class BattleTimeScaleController;

/// A window or a card of rewards hides the fight, so that stands still, until the end of the scope. In a raid the
/// others fight on; and where the automatic battle goes on by itself, it doesn't wait for a player who has gone, and
/// behind rewards not for one who has read them.
class FightPause {
public:
  explicit FightPause(const Ref<BattleManager>& battle);
  FightPause(const FightPause&) = delete;
  ~FightPause() { End(); }

private:
  void Hold(const BattleManager& battle);
  void End();

  Handle<BattleTimeScaleController> _time;  // empty where time goes on
  std::string _layer;
  Subscription _watching;
};

#pragma once
#include "app/flow/FlowPart.h"
#include "domain/data/world/DataWorld.h"

enum class E_Localize : int32_t;

/// Presses the boss button for the player, whenever it is ready and the player isn't busy with the screen. Whether it
/// is on outlives the scene, in `FlashMemory`.
class AutoBattle : public FlowPart {
public:
  using FlowPart::FlowPart;

  /// Takes up where the last battle has left it, and listens to its button.
  void Initialize();
  /// Starts its timer anew.
  void AutoBattleProcess();
  /// Until the next start; it stays switched on.
  void Stop() { _autoBattleDispose.Dispose(); }
  /// Marks the button once where a defeat has switched it off; true then.
  bool ShowFailure() const;
  /// Whether the player may be taken to this stage now.
  bool IsReadyAutoSceneMove(const DataWorld& dataWorld) const;
  /// No open window is in use any more.
  static bool HasPlayerGone();
  /// Whoever looks at rewards has had time for them. They stay until they are tapped, but hold nothing up any more.
  static bool HasReadRewards();
  /// A notice of why it waits, which isn't repeated for a while.
  static void Tell(E_Localize reason);

private:
  void Tick();
  void AutoBattleInvokeClick(bool checkinventory);
  bool IsPlayerBusy() const;

  Link _autoBattleDispose;
};

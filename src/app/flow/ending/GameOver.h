#pragma once
#include "app/flow/ending/StageEnding.h"
#include "battle/root/BattlePhase.h"
#include "domain/session/SceneParam.h"

/// What follows when all heroes have fallen, the time is up or the player gives up. On the idle stage it costs nothing.
class GameOver : public StageEnding {
public:
  using StageEnding::StageEnding;

  Task<> TimeoutProcessAsync();
  Task<> GameOverAsync();
  /// Without a result window. Does nothing where the battle has found its own end.
  Task<> GiveUpAsync();
  /// To the idle stage of the battle's world, with what the fight or the whole boss rush has brought.
  Task<> ReturnFromBossAsync();
  /// Coins for a stage of a boss rush, or for its end.
  void PayInRush(int32_t coins);
  /// Saves what a stage of a boss rush has brought. The window at the end tells of it.
  void KeepFromRush();

private:
  /// Where the battle hasn't ended yet. The end is stored before it is shown.
  BattleTurn Decide();
  Task<> EndAsync(BattleTurn turn);
  void Freeze();
  void TurnIntoIdleStage();
  Task<> RiseAgainAsync();
  /// Answers the panel of the mode, at which the player comes back.
  Task<E_StartPanel> SettleModeAsync();
  int64_t RaidDamage() const;
  Task<> GameOverProcessCommon();
  Rewards Consolation() const;

  Rewards _fromRush;
};

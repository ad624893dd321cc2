#pragma once
#include "app/flow/ending/StageEnding.h"
#include "battle/root/BattlePhase.h"
#include "domain/session/SceneParam.h"

/// What follows when all heroes have fallen or the time is up. On the idle stage it costs nothing.
class GameOver : public StageEnding {
public:
  using StageEnding::StageEnding;

  Task<> TimeoutProcessAsync();
  Task<> GameOverAsync();

private:
  Task<> EndAsync(BattleTurn turn);
  void Freeze();
  Task<> RiseAgainAsync();
  Task<> ReturnFromBossAsync();
  /// Answers the panel of the mode, at which the player comes back.
  Task<E_StartPanel> SettleModeAsync();
  int64_t RaidDamage() const;
  Task<> GameOverProcessCommon();
};

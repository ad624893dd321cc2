#pragma once
#include "app/flow/ending/StageEnding.h"
#include "battle/root/BattlePhase.h"
#include "domain/session/SceneParam.h"

struct UserTreasureEntity;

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
  // A boss rush goes on however the game is left, so what it brings is the player's at once. The window at its end
  // tells of it.
  /// For a stage, or for the end.
  void PayInRush(int32_t coins);
  void PayInRush(const Ref<UserTreasureEntity>& find);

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
  Task<> GameOverProcessCommon(std::string reason);
  Rewards Consolation() const;

  Rewards _fromRush;
};

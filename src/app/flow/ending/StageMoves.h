#pragma once
#include "app/flow/FlowPart.h"
#include "battle/root/BattlePhase.h"
#include "domain/data/world/DataWorld.h"

/// The ways to another stage inside the running scene. While one is under way, others do nothing.
class StageMoves : public FlowPart {
public:
  using FlowPart::FlowPart;

  /// Fresh waves on the idle stage, behind a short fade.
  Task<> MoveToNextStage(Ref<DataWorld> dataWorld);
  /// `pre` and `next` are overall stage numbers; `remain` is in seconds.
  Task<> MoveToNextBossRush(Ref<DataWorld> dataWorld, int32_t pre, int32_t next, int32_t remain);
  /// Between idle stage and boss, as soon as the player isn't busy. A stage with another scene is loaded after all.
  Task<> MoveToNextStageSameScene(Ref<DataWorld> dataWorld, bool isLose);
  /// The idle stage may have ended by itself. Its own move has to be over, or the one to the boss would be turned down.
  /// False where the player is on the way elsewhere.
  Task<bool> CanLeaveIdleStageAsync();
  bool NeedsOwnScene(const DataWorld& dataWorld) const;

private:
  Task<> SaveBetweenStagesAsync(int32_t stage);
  /// The answer is for `Restart`, when the cover has opened.
  Task<BattleTurn> RebuildAsync(Ref<DataWorld> dataWorld);
  void Restart(BattleTurn turn) const;
  Task<> WaitForPlayerAsync(Ref<DataWorld> dataWorld);
  Task<> RenewHeroAsync();
};

#pragma once
#include "battle/root/BattlePhase.h"
#include "engine/core/Subject.h"
#include "engine/scene/Node.h"

class BattleCamera;
class BattleManager;
class BattleUtil;
class DataStageRoomBattle;
class EventTriggerHandler;
class SceneParam;

/// Builds, starts and takes down the field of a battle. The steps stand in their order; the game does the screen's work
/// between them.
class BattleField : public Object {
public:
  explicit BattleField(Handle<BattleManager> battle) : _battle(std::move(battle)) {}

  /// Makes the battle the running one. `root` is a node that goes with its scene.
  Task<> MakeManagersAsync(Ref<SceneParam> param, Ref<BattleUtil> util, Handle<BattleCamera> camera, Handle<Node> root,
                           Handle<EventTriggerHandler> touchArea);
  /// The stage, the hero and its pets.
  Task<> MakeStageAsync();
  /// For each stage that is entered; what was wired for the one before ends.
  void WireStage(const Ref<DataStageRoomBattle>& room);
  /// What ends with the stage.
  Subscriptions& StageSubscriptions() { return _disposablesForBattleEvent; }
  /// Sets the camera on the hero and applies the options for automatic play.
  void FinishSetUp();
  /// Everybody begins to act. The clock waits for `SendGameStart`.
  BattleTurn Start(int32_t startWave);

  /// Halts the field, which is about to be left: the battle is moving from here on.
  void ReserveSceneMove();
  Task<> ReleaseForSceneMove();
  /// The heroes stay.
  Task<> ReleaseForSameSceneMove();
  void TimeStop(bool on);

private:
  Task<> MakeHeroAsync();
  void WatchDefeat();
  void ApplyWorldPenalties() const;
  void BeginRelease();
  void ReleaseStage();

  Handle<BattleManager> _battle;
  Subscriptions _disposablesForBattleEvent;
};

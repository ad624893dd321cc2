#pragma once
#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/trees/AgentTask.h"

enum class E_TargetForAI : int32_t;
class GoCharacterEnemy;
class NcCharacterLookAtTimer;

/// What a character's tree lets it do. All that a run starts through this class ends with the run, whoever ends that,
/// so that nothing of it reaches a later run or the next life of a pooled monster.
class NcAction : public AgentAction<GoCharacterBase> {
public:
  NcAction();
  ~NcAction() override;

protected:
  Handle<GoCharacterBase> Self() const { return &Agent(); }
  /// Null where the agent is no enemy.
  GoCharacterEnemy* Enemy() const;
  CharacterAnimation& Animation() const { return *Agent().Animation(); }
  Vec3 Position() const { return Agent().GetNode().Position(); }
  Vec3 Facing() const { return Agent().GetNode().Forward(); }
  /// The frame's seconds for the agent's side.
  float TeamDelta() const;

  /// The agent's target while that lives; else it finds a new one and keeps it. May be null.
  Handle<GoCharacterBase> FindTarget() const;
  Handle<GoCharacterBase> Choose(E_TargetForAI kind) const;
  Handle<GoCharacterBase> ClosestFoe() const;

  /// Runs the steps, and ends the action after them; also where they fail, or what they wait for has gone.
  void Play(Routine steps);
  /// Runs beside the steps, and ends nothing.
  void PlayBeside(Routine steps) { _steps.Start(std::move(steps)); }
  void Keep(Subscription subscription) { _subscriptions.Add(std::move(subscription)); }
  /// In seconds of the game's clock.
  void EndAfter(float seconds);
  /// Begins a motion that lasts until the run's end, or `LetGo`. Whatever pauses the tree stops it; then it goes on.
  void Hold(std::function<void(bool on)> motion);
  /// False where none is held.
  bool LetGo();
  /// Nothing without a target or a time.
  void TurnTo(const Handle<GoCharacterBase>& target, float seconds, float speedRate = 1);
  void StopTurning();

  /// For what outlasts its run: it notes the number, and so can't end a later one.
  uint32_t RunNumber() const { return _runNumber; }
  void EndRun(uint32_t number);

  /// A wait in whole milliseconds of the game's clock.
  static Task<> DelaySeconds(float seconds);

private:
  void OnStopped(bool interrupted) final;
  void OnResume() final;
  Routine EndWith(Routine steps);

  Routines _steps;
  Subscriptions _subscriptions;
  Ref<NcCharacterLookAtTimer> _lookAt;
  std::function<void(bool on)> _heldMotion;
  uint32_t _runNumber = 0;
};

using NcCondition = AgentCondition<GoCharacterBase>;

/// The room between two characters' bodies at knee height; 0 where they touch.
float GapBetween(const GoCharacterBase& self, const GoCharacterBase& other);

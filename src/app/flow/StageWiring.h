#pragma once
#include "app/flow/BattleFlow.h"
#include "app/flow/FlowPart.h"

class DataStageRoomBattle;
class NormalWorld;

/// Lays the screen out for each stage by its world type, and writes on it what the field's tally and clock tell.
class StageWiring : public FlowPart {
public:
  explicit StageWiring(BattleFlow& flow);
  ~StageWiring() override;

  /// Once: what is the same in all stages of the scene.
  void WatchBattle();
  /// For each stage, before it starts; what was wired for the one before ends.
  Task<> BattleInitializeAsync(Ref<DataStageRoomBattle> dataStageBattle);

  /// While the bar is hidden, kills bring the boss no nearer.
  void ShowProgress(bool shows) const;
  void ShowQuestIfReady() const;
  /// The screen saver's profile is saved like any other, so it may be left over from a run that ended behind it.
  static void LeaveScreenSaverProfile();

private:
  void WatchClock();
  void LayOut() const;
  void ShowSideViews() const;
  void WireDefence();
  void WireNoDieBoss();

  Ref<NormalWorld> _normalWorld;
};

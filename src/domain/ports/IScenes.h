#pragma once
#include "domain/ports/Port.h"
#include "engine/core/Task.h"

class DataRaidBattleRoom;

/// The changes of scene that rules and cloud bring about. Where there are no scenes, nothing happens.
class IScenes : public Port<IScenes> {
public:
  /// Closes all windows and sets out for the title, without waiting for it.
  virtual void ToTitle() {}
  virtual Task<> MoveToSceneForRaid(Ref<DataRaidBattleRoom> room) { co_return; }
  /// Halts the running battle, which is about to be left.
  virtual void ReserveSceneMove() {}
  /// Takes it down.
  virtual Task<> ReleaseForSceneMove() { co_return; }
  /// The time away counts from now, as if the app had gone to the background.
  virtual void ForceAppPause() {}
  virtual void StopOfflineReward() {}
};

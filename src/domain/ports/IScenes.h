#pragma once
#include "domain/ports/Port.h"
#include "engine/core/Task.h"

class DataRaidBattleRoom;

/// What becomes of that which was won since the last save.
enum class Leaving { Save, Discard };

/// The changes of scene that rules and cloud bring about. Where there are no scenes, nothing happens.
class IScenes : public Port<IScenes> {
public:
  /// Leaves the battle, closes all windows and sets out for the title, without waiting for it.
  virtual void ToTitle() {}
  /// For whoever has something to tell before: ends the running battle, which is saved on the device or writes nothing
  /// more. The time away counts from now.
  virtual void LeaveBattle(Leaving leaving = Leaving::Save) {}
  /// The player is at the title, or about to be taken there.
  virtual bool IsTitleAhead() const { return false; }
  virtual Task<> MoveToSceneForRaid(Ref<DataRaidBattleRoom> room) { co_return; }
  /// The time away doesn't count: the player is playing elsewhere.
  virtual void StopOfflineReward() {}
};

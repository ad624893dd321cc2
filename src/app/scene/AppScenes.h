#pragma once
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/ports/IScenes.h"

/// The changes of scene that rules and cloud ask for.
class AppScenes : public IScenes {
public:
  void ToTitle() override;
  Task<> MoveToSceneForRaid(Ref<DataRaidBattleRoom> room) override;
  void ReserveSceneMove() override;
  Task<> ReleaseForSceneMove() override;
  void ForceAppPause() override;
  void StopOfflineReward() override;
};

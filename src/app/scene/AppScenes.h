#pragma once
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/ports/IScenes.h"

/// The changes of scene that rules and cloud ask for.
class AppScenes : public IScenes {
public:
  void ToTitle() override;
  void LeaveBattle(Leaving leaving) override;
  bool IsTitleAhead() const override;
  Task<> MoveToSceneForRaid(Ref<DataRaidBattleRoom> room) override;
  void StopOfflineReward() override;
};

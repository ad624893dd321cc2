#pragma once
#include "app/flow/FlowPart.h"
#include "battle/root/BattlePhase.h"
#include "domain/ports/IScenes.h"
#include "domain/session/SceneParam.h"

class DataDungeonBattle;
class DataPvpBattleEntity;
class DataRaidBattleRoom;

/// The ways out of a battle's scene: each saves, takes the field down and starts the next battle. A save that the cloud
/// refuses doesn't hold them, unless it has sent the player to the title.
class SceneMoves : public FlowPart {
public:
  using FlowPart::FlowPart;

  // These do nothing while another move is under way.
  Task<> MoveToSceneForNormalStage(bool isLastLose, E_StartPanel startPanel);
  Task<> MoveToSceneForBossStage(int32_t difficulty, bool battleTimeAccelMode);

  // These have been paid for, and go before a change of stage that is under way.
  Task<> MoveToSceneForSpecialWorld(int32_t world);
  Task<> MoveToSceneForDungeonBattle(Ref<DataDungeonBattle> dataDungeonBattle);
  Task<> MoveToSceneForRaid(Ref<DataRaidBattleRoom> data);
  Task<> MoveToSceneForLeague(Ref<DataPvpBattleEntity> opponent);

  /// Asks, saves, and goes.
  Task<> AskForTitleAsync();
  /// Whatever leads to the title begins here: saves, halts and empties the field.
  void LeaveForTitle(Leaving leaving);
  /// From then on. The next battle may be on its way as well.
  bool IsTitleAhead() const { return _isTitleAhead; }

private:
  Task<> GoToTitleAsync();
  /// Answers whether the next battle may be started.
  Task<bool> LeaveAsync(BattlePhase phase, bool forceServer = false);

  bool _isTitleAhead = false;
};

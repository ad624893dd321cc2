#pragma once
#include "domain/session/SceneParam.h"

class DataDungeonBattle;
class DataPvpBattleEntity;
class DataRaidBattleRoom;
struct BattleBreakSaveData;

/// The way into a battle of any mode. Each start ends when the new scene has
/// opened.
class BattleStartUseCase : public Object {
public:
  /// The idle stage that the player has reached; or the boss rush, while that is open.
  Task<> BattleStartAsync(bool isLaunchStart, bool isLastLose, E_StartPanel startPanel);
  Task<> BattleNormalStartAsync(int32_t world, int32_t index);
  Task<> BossBattleStartAsync(int32_t world, int32_t index, int32_t difficulty, bool battleTimeAccelMode);
  /// Takes an interrupted one up.
  Task<> BossBattleStartAsync(Ref<BattleBreakSaveData> data);
  Task<> BattleStartAsync(Ref<DataPvpBattleEntity> pvp);
  Task<> BattleStartAsync(int32_t specialWorld);
  Task<> BattleStartDungeonAsync(Ref<DataDungeonBattle> dataDungeonBattle);
  Task<> RaidStartAsync(Ref<DataRaidBattleRoom> room);

private:
  /// The way of all these, which nobody goes who is on the way to the title.
  Task<> SceneMoveAsync(Ref<SceneParam> sceneParam, bool isLaunchStart = false);
  static Task<> LoadSceneAsync(Ref<SceneParam> sceneParam);
};

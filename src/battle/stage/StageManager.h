#pragma once
#include "battle/stage/StageBackgroundManager.h"
#include "engine/core/Subject.h"

enum class E_Direction4 : int32_t;
class DataHeroSkill;
class DataPvpBattleEntity;
class DataWorld;
class EnemyManager;
class NeutralManager;
class PlayerManager;
class StageWaveManager;
struct BattleBreakSaveData;

/// The stage of a battle: its ground, which lasts as long as the scene, and the waves of the stage being played there.
/// It tells when they are beaten, and never ends a battle itself.
class StageManager : public Object {
public:
  StageManager(Handle<PlayerManager> playerManager, Handle<EnemyManager> enemyManager,
               Handle<NeutralManager> neutralManager, List<Ref<DataHeroSkill>> selectSkills);
  ~StageManager() override;

  const Ref<StageBackgroundManager>& BackgroundManager() const { return _backgroundManager; }
  const Handle<Node>& WorldRoot() const { return _backgroundManager->WorldRoot(); }
  /// Another one for each stage.
  const Ref<StageWaveManager>& WaveManager() const { return _stageWaveManager; }

  /// With a save, the waves go on from where that battle was interrupted.
  Task<> CreateStage(Ref<DataWorld> dataWorld, Ref<BattleBreakSaveData> battleBreakSave = nullptr);
  /// With the league's opponent on the neutral team.
  Task<> CreateStage(Ref<DataWorld> dataWorld, Ref<DataPvpBattleEntity> pvp);
  /// Fresh waves in the same scene.
  Task<> UpdateForNextStageAsync(Ref<DataWorld> world);
  void Start(int32_t startwaveIndex = 0);
  /// Tells of a clear again, for a hero who was dead when it came.
  void CheckManualClear();
  void Stop();
  void Release();

  /// Never in the league.
  Observable<>& OnStageComplete() { return _subjectStageComplete; }
  /// Nothing raises it: no stage has doors.
  Observable<E_Direction4>& OnEnterExit() { return _subjectExit; }

private:
  Task<> CreateWavesAsync(bool isReset);

  Handle<EnemyManager> _enemyManager;
  Handle<NeutralManager> _neutralManager;
  List<Ref<DataHeroSkill>> _selectSkills;
  Ref<StageBackgroundManager> _backgroundManager;
  Ref<DataWorld> _dataWorld;
  Ref<StageWaveManager> _stageWaveManager;
  Subscription _completeRelay;
  Subject<> _subjectStageComplete;
  Subject<E_Direction4> _subjectExit;
};

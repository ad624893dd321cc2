#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

class BattleManager;
class DataCharacterEnemy;
class DataHeroSkill;
class DataStageRoomBase;
class DataStageRoomBattle;
class DataStageWave;
class DataStageWaveGroup;
class DataWorld;
class EnemyManager;
class GoCharacterEnemy;
class StageManager;
struct BattleBreakSaveData;

/// Runs the waves of one stage: sends those that are due onto the field, and finds when the stage is beaten.
class StageWaveManager : public Object {
public:
  StageWaveManager();
  ~StageWaveManager() override;

  void Initialize(Handle<StageManager> manager, Handle<EnemyManager> enemyManager,
                  const Ref<DataStageRoomBase>& dataRoom, const List<Ref<DataHeroSkill>>& selectSkills,
                  Ref<DataWorld> dataWorld);
  /// Loads what the waves need; with `isReset` the room makes them anew first.
  Task<> CreateAsync(bool isReset);
  /// Before `Play`: the waves that were on the field come again, those whose time has passed are closed.
  void MigrateWave(const BattleBreakSaveData& data);
  /// Ends with the stage; as cancelled where that is released before.
  Task<> Play();
  void StopSpawn() { _stop = true; }
  Task<> ReleaseAsync();

  /// The stage's condition is met; the last enemies may still be there.
  bool IsClear() const { return _isClear; }
  /// And nobody is left to be beaten in time.
  bool IsWon() const;
  /// The boss's group, or null.
  const Ref<DataStageWaveGroup>& LastWave() const;
  /// How many waves have been sent.
  int32_t LastWaveIndex() const { return _lastWaveIndex; }
  /// The stage's time limit in seconds, and the share of it that is gone.
  float EndTime() const;
  float Progress() const;
  List<Ref<DataStageWave>> GetRemainWaveForBattleBreak(float time) const;
  Observable<>& OnStageComplete() { return _subjectStageComplete; }

  /// The enemies of the first wave appear without a countdown; the last wave is one of the boss's group.
  Task<> SpawnMonster(Ref<DataStageWave> wave, float playTime, bool isFirstWave, bool isLastWave);
  Task<> SpawnAnimation(Ref<DataCharacterEnemy> enemy, Handle<GoCharacterEnemy> spawn, bool isDirect);
  /// One that comes again and again, and so holds back on a full field.
  static bool IsNormalWave(const DataStageWave& wave);
  /// Seconds for which the reaper stays away after the player has continued.
  int32_t GetContinueReaperTime() const;

private:
  Task<> RespawnReservedAsync();
  Task<> FinishAsync();

  void UpdateWaves();
  void UpdateGroup(const Ref<DataStageWaveGroup>& group, const List<int32_t>& clearGroups,
                   const List<int32_t>& startGroups, int32_t fieldLimit);
  bool IsBossBeaten() const;
  bool IsKillTargetSent() const;
  bool AreWavesDone() const;
  void SweepIfWonBy(const GoCharacterEnemy& fallen);
  bool IsBossLeft() const;
  void SpareHeroIfWon() const;
  void SweepAfterBoss();
  void SendReaperAway();
  void HoldReaperBack();
  void Forget(const Handle<GoCharacterEnemy>& enemy);

  int32_t FieldLimit() const;
  int32_t LevelAt(float playTime) const;
  List<Vec3> SpawnCircle(const DataStageWave& wave, Vec3 heroPosition) const;
  Task<> AnnounceBossAsync(float playTime);

  Handle<StageManager> _stage;
  Handle<BattleManager> _battle;
  Handle<EnemyManager> _enemyManager;
  Ref<DataStageRoomBattle> _dataBattle;
  Ref<DataWorld> _dataWorld;
  List<Ref<DataStageWaveGroup>> _gameOverWaves;
  List<Ref<DataStageWave>> _reserverWaves;

  int32_t _lastWaveIndex = 0, _spawnCount = 0;
  float _continueTime = 0, _sinceSweep = 0;
  bool _isFirstCheck = true, _isClear = false, _isContinue = false, _stop = false, _isReleased = false;
  bool _isDecided = false;  // the last who had to fall has fallen: nobody comes any more

  Completion<> _clearSignal;
  Subscription _updateDispose, _continueDispose, _removalDispose, _deathDispose;
  Subject<> _subjectStageComplete;
};

#pragma once
#include "engine/core/Handle.h"
#include "engine/core/List.h"
#include "master/stage/StageWaveMaster.h"

enum class E_StageWaveConditionType : int32_t;
class DataCharacterEnemy;
class DataEnemyReinforce;
class DataStageRoomBattle;
class IWaveMonster;

/// One wave: whom it brings, when it is ready to, and how often it has. Times are seconds of play.
class DataStageWave : public Object {
public:
  /// `seed` is that of its reinforcements, 0 for none.
  DataStageWave(int32_t world, Ref<StageWaveMaster> master, int32_t seed);
  /// Fills `Enemies` with clones of the room's.
  void Initialize(DataStageRoomBattle& battleRoom);

  const Ref<StageWaveMaster>& Master() const { return _master; }
  E_StageWaveConditionType ConditionType() const { return _conditionType; }
  int32_t ConditionValue() const { return _master->ConditionValue; }
  int32_t Group() const { return _master->Group; }
  int32_t Start() const { return _master->Start; }
  int32_t End() const { return _master->End; }
  int32_t Prob() const { return _master->Prob; }
  /// What one firing spawns.
  const List<Ref<DataCharacterEnemy>>& Enemies() const { return _enemies; }
  /// The wave's own levels come on top.
  void ApplyLevel(int32_t level);

  /// Whether it is ready to fire in this frame.
  bool Update(float playTime, float delta, int32_t monsterCount, int32_t monsterKill, const List<int32_t>& clearGroups,
              const List<int32_t>& startGroups);
  bool IsTime(float currentTime) const;
  bool CheckCondition(int32_t monsterCount, int32_t monsterKill, const List<int32_t>& clearGroups,
                      const List<int32_t>& startGroups) const;
  /// Whether limit, cooldown and start delay let it fire.
  bool IsActive() const;
  bool IsConditionPassed() const { return _conditionPassed; }

  /// It took part in a pick: its cooldown starts anew.
  void Picked();
  /// Another wave of its group fired in its place; that counts against its limit too.
  void VirtualActive();
  /// It fired, and these are on the field.
  void Active(const List<Handle<IWaveMonster>>& spawned);
  /// While its enemies are being spawned it is never ready.
  void Lock(bool on) { _lock = on; }
  void ForceClear();

  int32_t ActiveCount() const { return _activeCount; }
  bool IsUnlimited() const { return _limitCount == 0; }
  /// It will not fire again.
  bool IsUsed() const { return _waveUsed; }
  bool IsStart() const { return _activeCount > 0 || _forceClear; }
  bool IsClear() const;
  /// Those of the latest firing whose death has not begun.
  const List<Handle<IWaveMonster>>& GetMonsters() const { return _waveMonsters; }

private:
  void AddMonsterWave(DataStageRoomBattle& room, int32_t slot, int32_t count);
  void AddClones(const DataStageRoomBattle& room, const Ref<DataCharacterEnemy>& source, int32_t count);
  void AddSpecialMonster(DataStageRoomBattle& room);
  void AddDeathReaper(int32_t count);
  bool IsLimitReached() const { return _limitCount != 0 && _activeCount >= _limitCount; }

  Ref<StageWaveMaster> _master;
  E_StageWaveConditionType _conditionType;
  int32_t _world, _limitCount, _activeCount = 0;
  float _cooltime, _startDelay;
  float _currentCooltime, _currentStartDelay = 0;
  bool _lock = false, _forceClear = false, _waveUsed = false;
  bool _conditionPassed = false, _firstConditionPassed = false;
  Ref<DataEnemyReinforce> _reinforce;
  List<Ref<DataCharacterEnemy>> _enemies;
  List<Handle<IWaveMonster>> _waveMonsters;
};

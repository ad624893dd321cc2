#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Subject.h"
#include "master/define/StageEnums.h"

class DataEnemyReinforceEntity;

/// A member of a raid has begun or ended a battle.
struct DataRaidBattleNodeLog : Record {
  std::string Uid;
  int32_t Index = 0;   ///< Of the battle room.
  int32_t Status = 0;  ///< `E_RaidBattleStatus`.
  int32_t Kill = 0;
  int64_t BossDamage = 0;
  int64_t Time = 0;  ///< Unix milliseconds.
  FIELDS(Uid, Index, Status, Kill, BossDamage, Time)

  DataRaidBattleNodeLog() = default;
  /// Of this player, now.
  DataRaidBattleNodeLog(E_RaidBattleStatus status, int32_t index);

  E_RaidBattleStatus StatusEnum() const { return E_RaidBattleStatus(Status); }
  bool IsStart() const { return StatusEnum() == E_RaidBattleStatus::Start; }
  /// No battle of the player's raid that began then can still be running.
  bool IsTimeOver() const;
};

/// One of the fights of a raid, with all that its members have done there. The boss is in that of index 0.
class DataRaidBattleRoom : public Object {
public:
  DataRaidBattleRoom(int32_t index, int32_t world, int32_t stageIndex, int32_t level,
                     Ref<DataEnemyReinforceEntity> reinforce)
      : _index(index), _world(world), _stageIndex(stageIndex), _level(level), _reinforce(std::move(reinforce)) {}

  int32_t Index() const { return _index; }
  int32_t World() const { return _world; }
  int32_t StageIndex() const { return _stageIndex; }
  int32_t Level() const { return _level; }
  /// Null for ordinary enemies.
  const Ref<DataEnemyReinforceEntity>& Reinforce() const { return _reinforce; }
  bool IsRaidBoss() const { return _index == 0; }

  const List<Ref<DataRaidBattleNodeLog>>& Logs() const { return _logs; }
  Observable<Ref<DataRaidBattleNodeLog>>& OnLog() { return _subjectLog; }
  void AddLog(Ref<DataRaidBattleNodeLog> log, bool sendEvent);

  bool IsClear() const;
  int64_t TotalBossDamage() const;
  /// By all members, in lost fights too.
  int32_t TotalKill() const;
  /// Somebody else is fighting here.
  bool IsBattleIng() const;

private:
  int32_t _index, _world, _stageIndex, _level;
  Ref<DataEnemyReinforceEntity> _reinforce;
  List<Ref<DataRaidBattleNodeLog>> _logs;
  Subject<Ref<DataRaidBattleNodeLog>> _subjectLog;
};

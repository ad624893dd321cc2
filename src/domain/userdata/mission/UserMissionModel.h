#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Subject.h"

class DataMission;
struct UserMissionEntity;

/// A working copy of the player's progress in one mission. Without data (its row is gone) it is never ready or
/// complete, and always over.
class UserMissionModel : public Object {
public:
  UserMissionModel(const Ref<UserMissionEntity>& entity, Ref<DataMission> data);

  int32_t MissionId() const { return _missionId; }
  const Ref<DataMission>& Data() const { return _data; }
  DateTime CreateTime() const { return _createTime; }

  /// The count so far; of ranking missions the rank, 0 for none.
  int32_t Current() const { return _current; }
  void Add(int32_t count) { Set(_current + count); }
  void Set(int32_t current);
  /// Sends the count and the target.
  Observable<int32_t, int32_t>& OnUpdate() { return _subjectUpdate; }
  /// "3/10": never above the target, however far the player has gone.
  std::string GetProgressText() const;
  bool IsComplete() const;

  /// A number that the mission's handler keeps for itself.
  int32_t ExtValue() const { return _extValue; }
  void SetExt(int32_t value) { _extValue = value; }

  bool IsRewarded() const { return _isRewarded; }
  void Rewarded();
  Observable<>& OnRewarded() { return _subjectRewarded; }

  bool IsTimeOver(DateTime utc) const;
  bool IsReady(int64_t unixMs) const;
  /// Ready now.
  bool IsActive() const;

  Ref<UserMissionEntity> ToEntity() const;

private:
  int32_t _missionId, _current, _extValue;
  bool _isRewarded;
  DateTime _createTime;
  Ref<DataMission> _data;
  Subject<int32_t, int32_t> _subjectUpdate;
  Subject<> _subjectRewarded;
};

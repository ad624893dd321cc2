#pragma once
#include "engine/core/Ref.h"

class DataAscendStatus;
struct UserAscendStatusEntity;

/// A working copy of one ability bought with status points. The caller pays and minds the cap.
class UserAscendStatusModel : public Object {
public:
  explicit UserAscendStatusModel(const Ref<UserAscendStatusEntity>& entity);

  int32_t Id() const { return _id; }
  int32_t Level() const { return _level; }
  const Ref<DataAscendStatus>& Data() const { return _data; }

  /// Today's prices of the levels with which the copy was made, and the points given to `Upgrade` since.
  int64_t UsedPoint() const;
  /// What a reset gives back: what was paid, whatever the levels cost today.
  int64_t GetUsedPoint() const;

  void Upgrade(int32_t addLevel, int64_t point);
  /// `addLevel` is the step that `Data` prices afterwards.
  void Reset(int32_t addLevel);

  Ref<UserAscendStatusEntity> ToEntity() const;

private:
  int64_t Paid() const;

  int32_t _id, _level;
  // Every hero is built from these models, and few callers ask for the points: they are summed on demand.
  int32_t _pricedLevel;
  int64_t _addedPoint = 0;
  int64_t _paid;  // up to the priced level; negative where the record doesn't tell
  int64_t _paidSince = 0;
  Ref<DataAscendStatus> _data;
};

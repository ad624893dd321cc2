/*
 * Holds one mission's progress apart from its stored record: the constructor copies the fields out
 * and ToEntity builds a new record from them. Changes are announced to subscribers here, but reach
 * the store only when that new record is passed on. The mission's data decides what counts as
 * complete or over.
 */
#include "domain/userdata/mission/UserMissionModel.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "engine/core/Format.h"
#include "framework/time/TimeUtility.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"

UserMissionModel::UserMissionModel(const Ref<UserMissionEntity>& entity, Ref<DataMission> data)
    : _missionId(entity->MissionId),
      _current(entity->Current),
      _extValue(entity->ExtValue),
      _isRewarded(entity->IsRewarded == 1),
      _createTime(DateTime::FromTicks(entity->CreateTimeStamp, DateKind::Utc)),
      _data(std::move(data)) {
  if (_data) _data->InitByModel(_createTime);
}

void UserMissionModel::Set(int32_t current) {
  _current = current;
  // Sent even where the count is unchanged; without data the target goes out as 0.
  _subjectUpdate.Send(_current, _data ? _data->TargetValue() : 0);
}

std::string UserMissionModel::GetProgressText() const {
  if (!_data || _data->IsRank()) return "";
  return Format("{0}/{1}", std::min(_current, _data->TargetValue()), _data->TargetValue());
}

bool UserMissionModel::IsComplete() const {
  if (!_data || !_data->IsMissionCheck()) return false;
  int32_t target = _data->TargetValue();
  // A lower rank is better: with target 10, ranks 1 to 10 complete the mission, while 0 means no
  // rank and doesn't.
  if (_data->IsRank()) return 1 <= _current && _current <= target;
  // The target names a world here, so the count is compared with a number of stages, not with the
  // target itself.
  if (_data->Mission() == E_Mission::WorldClear) return _current >= DataWorld::GetStageCount(target, _data->Param());
  return _current >= target;
}

void UserMissionModel::Rewarded() {
  _isRewarded = true;
  _subjectRewarded.Send();
}

bool UserMissionModel::IsTimeOver(DateTime utc) const {
  if (!_data) return true;
  switch (_data->Category()) {
    case E_MissionCategory::Daily: return TimeUtility::IsTimeOver(TimeType::Day, _createTime, utc);
    case E_MissionCategory::Weekly: return TimeUtility::IsTimeOver(TimeType::Week, _createTime, utc);
    // These two follow the data's own readiness instead of a day or week since creation.
    // Categories not listed here never run out.
    case E_MissionCategory::Period:
    case E_MissionCategory::CreateTime: return !_data->IsReady(utc.UnixMs());
    default: return false;
  }
}

bool UserMissionModel::IsReady(int64_t unixMs) const { return _data && _data->IsReady(unixMs); }

bool UserMissionModel::IsActive() const { return IsReady(App::Ntp()->UnixTimeMs()); }

Ref<UserMissionEntity> UserMissionModel::ToEntity() const {
  auto entity = New<UserMissionEntity>();
  entity->Current = _current;
  entity->MissionId = _missionId;
  entity->CreateTimeStamp = _createTime.Ticks();
  entity->IsRewarded = _isRewarded ? 1 : 0;
  entity->ExtValue = _extValue;
  return entity;
}

#include "domain/userdata/buff/UserBuffAdsModel.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/userdata/buff/UserBuffAdsEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/shop/BuffAdsMaster.h"

namespace {
bool BuffsRunOnPlayTime() { return GlobalConfigMaster::GetInt(E_GlobalConfig::BuffTimeCheckSystem) == 1; }
}  // namespace

UserBuffAdsModel::UserBuffAdsModel(const Ref<UserBuffAdsEntity>& entity)
    : _key(entity->Key),
      _exp(entity->Exp),
      _level(entity->Level),
      _endPlayTime(entity->EndSec),
      _endStamp(entity->EndStamp),
      _data(New<DataBuffAds>(_key, _level)),
      _isActive(IsActive(App::Ntp()->UnixTime())) {
  // Started by a clock that was ahead, it would run until that time.
  _endStamp = std::min(_endStamp, App::Ntp()->UnixTime() + _data->Master()->Time);
}

bool UserBuffAdsModel::CanLevelUp() const { return !IsMaxLevel() && _exp >= _data->NeedExp(); }

bool UserBuffAdsModel::IsMaxLevel() const { return _level >= _data->MaxLevel(); }

bool UserBuffAdsModel::IsActive(int64_t unixTime) const {
  return BuffsRunOnPlayTime() ? _endPlayTime > 0 : _endStamp >= unixTime;
}

int64_t UserBuffAdsModel::GetRemainTime(int64_t unixTime) const {
  return BuffsRunOnPlayTime() ? _endPlayTime : std::max<int64_t>(_endStamp - unixTime, 0);
}

void UserBuffAdsModel::Activate(int64_t unixTime) {
  _endPlayTime = _data->Master()->Time;
  _endStamp = unixTime + _data->Master()->Time;
  _subjectUpdate.Send();  // listeners can still tell whether it ran before
  _isActive = true;
}

void UserBuffAdsModel::AddSec() {
  if (!BuffsRunOnPlayTime()) {
    _isActive = IsActive(App::Ntp()->UnixTime());
  } else if (--_endPlayTime <= 0) {
    _endPlayTime = 0;
    _isActive = false;
  }
}

void UserBuffAdsModel::AddExp(int32_t exp) {
  _exp += exp;
  _subjectUpdate.Send();
}

bool UserBuffAdsModel::LevelUp() {
  if (!CanLevelUp()) return false;
  _exp -= _data->NeedExp();
  _data = New<DataBuffAds>(_key, ++_level);
  _subjectUpdate.Send();
  return true;
}

Ref<UserBuffAdsEntity> UserBuffAdsModel::ToEntity() const {
  auto entity = New<UserBuffAdsEntity>();
  entity->Key = _key;
  entity->Exp = _exp;
  entity->Level = _level;
  entity->EndStamp = _endStamp;
  entity->EndSec = _endPlayTime;
  return entity;
}

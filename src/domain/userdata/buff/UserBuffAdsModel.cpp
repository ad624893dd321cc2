/*
 * Works on its own copy of a saved buff and keeps two measures of its end, a clock time and a
 * count of seconds, of which one setting picks the one that is read. `AddSec` refreshes the cached
 * active flag, while `IsActive` with a time works it out anew. Changes are announced to listeners
 * but stored only through `ToEntity`.
 */
#include "domain/userdata/buff/UserBuffAdsModel.h"

#include <algorithm>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/userdata/buff/UserBuffAdsEntity.h"
#include "domain/userdata/save/OwnCopy.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/shop/BuffAdsMaster.h"

namespace {
bool BuffsRunOnPlayTime() { return GlobalConfigMaster::GetInt(E_GlobalConfig::BuffTimeCheckSystem) == 1; }
}  // namespace

// The members are set in the order of their declaration: `Key` and `Level` already read `_saved`,
// so it has to come first.
UserBuffAdsModel::UserBuffAdsModel(const Ref<UserBuffAdsEntity>& entity)
    : _saved(OwnCopy(entity)), _data(New<DataBuffAds>(Key(), Level())), _isActive(IsActive(App::Ntp()->UnixTime())) {
  // Started by a clock that was ahead, it would run until that time.
  _saved->EndStamp = std::min(_saved->EndStamp, App::Ntp()->UnixTime() + _data->Master()->Time);
}

int32_t UserBuffAdsModel::Key() const { return _saved->Key; }

int32_t UserBuffAdsModel::Exp() const { return _saved->Exp; }

int32_t UserBuffAdsModel::Level() const { return _saved->Level; }

bool UserBuffAdsModel::CanLevelUp() const { return !IsMaxLevel() && Exp() >= _data->NeedExp(); }

bool UserBuffAdsModel::IsMaxLevel() const { return Level() >= _data->MaxLevel(); }

bool UserBuffAdsModel::IsActive(int64_t unixTime) const {
  return BuffsRunOnPlayTime() ? _saved->EndSec > 0 : _saved->EndStamp >= unixTime;
}

int64_t UserBuffAdsModel::GetRemainTime(int64_t unixTime) const {
  return BuffsRunOnPlayTime() ? _saved->EndSec : std::max<int64_t>(_saved->EndStamp - unixTime, 0);
}

void UserBuffAdsModel::Activate(int64_t unixTime) {
  _saved->EndSec = _data->Master()->Time;
  _saved->EndStamp = unixTime + _data->Master()->Time;
  _subjectUpdate.Send();  // listeners can still tell whether it ran before
  _isActive = true;
}

void UserBuffAdsModel::AddSec() {
  if (!BuffsRunOnPlayTime()) {
    // By the clock, the seconds left aren't touched; only the flag is renewed.
    _isActive = IsActive(App::Ntp()->UnixTime());
  } else if (--_saved->EndSec <= 0) {
    _saved->EndSec = 0;
    _isActive = false;
  }
}

void UserBuffAdsModel::AddExp(int32_t exp) {
  _saved->Exp += exp;
  _subjectUpdate.Send();
}

bool UserBuffAdsModel::LevelUp() {
  if (!CanLevelUp()) return false;
  // The cost must be taken before `_data` is replaced, since the new data belongs to the next
  // level. With 130 experience and a need of 100, 30 remain.
  _saved->Exp -= _data->NeedExp();
  _data = New<DataBuffAds>(Key(), ++_saved->Level);
  _subjectUpdate.Send();
  return true;
}

Ref<UserBuffAdsEntity> UserBuffAdsModel::ToEntity() const { return OwnCopy(_saved); }

/*
 * Tracks the level of one status and two sums of points, which may differ. `UsedPoint` adds the
 * points named by the callers of `Upgrade` to today's price of the starting levels, while `Paid`
 * adds the price of each level bought since to what was paid before. `ToEntity` writes both sums,
 * so a record without a paid total gets one when it is next stored.
 */
#include "domain/userdata/ascend/UserAscendStatusModel.h"

#include "base/App.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/growth/AscendStatusMaster.h"

UserAscendStatusModel::UserAscendStatusModel(const Ref<UserAscendStatusEntity>& entity)
    : _id(entity->Id),
      _level(entity->Level),
      _pricedLevel(_level),
      _paid(entity->Paid),
      _data(New<DataAscendStatus>(AscendStatusMaster::Get(_id), _level, 0)) {}

int64_t UserAscendStatusModel::GetUsedPoint() const {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusResetUsedPoint) == 1) {
    if (int64_t counted = UsedPoint(); counted > 0) return counted;
  }
  return Paid();
}

void UserAscendStatusModel::Upgrade(int32_t addLevel, int64_t point) {
  TellMove("status levels", addLevel);
  // From level 2, an `addLevel` of 3 adds the prices of levels 3, 4 and 5 and leaves `_level` at
  // 5, which the next line needs.
  for (int32_t bought = 0; bought < addLevel; ++bought) _paidSince += _data->GetPrice(++_level);
  _data->UpdateLevel(_level, addLevel);
  _addedPoint += point;
}

void UserAscendStatusModel::Reset(int32_t addLevel) {
  TellMove("status levels", -_level);
  _level = _pricedLevel = 0;
  // `_paid` becomes 0, a known total, so that `Paid` doesn't fall back on the price tables after a
  // reset.
  _addedPoint = _paid = _paidSince = 0;
  _data->UpdateLevel(0, addLevel);
}

Ref<UserAscendStatusEntity> UserAscendStatusModel::ToEntity() const {
  auto entity = New<UserAscendStatusEntity>();
  entity->Level = _level;
  entity->Id = _id;
  entity->Used = UsedPoint();
  entity->Paid = Paid();
  return entity;
}

// `_pricedLevel` stays where it is during `Upgrade`, because the points for the new levels are
// already in `_addedPoint`.
int64_t UserAscendStatusModel::UsedPoint() const { return _data->PriceUpTo(_pricedLevel) + _addedPoint; }

int64_t UserAscendStatusModel::Paid() const {
  if (_paid >= 0) return _paid + _paidSince;
  // Some levels were dearer before version 1.0.2 and some cheaper: nobody gets back less than they paid.
  auto before = App::LevelTable()->Get("AscendStatusPriceBefore");
  int64_t points = _paidSince;
  for (int32_t bought = 1; bought <= _pricedLevel; ++bought) {
    // The dearer price counts for each level: 10 before and 8 today gives 10, while 5 before and 8
    // today gives 8.
    points += std::max(_data->GetPrice(bought), before->GetLevel(bought + 1));
  }
  return points;
}

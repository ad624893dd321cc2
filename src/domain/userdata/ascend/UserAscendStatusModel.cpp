#include "domain/userdata/ascend/UserAscendStatusModel.h"

#include "domain/data/growth/DataAscendStatus.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/growth/AscendStatusMaster.h"

UserAscendStatusModel::UserAscendStatusModel(const Ref<UserAscendStatusEntity>& entity)
    : _id(entity->Id),
      _level(entity->Level),
      _pricedLevel(_level),
      _data(New<DataAscendStatus>(AscendStatusMaster::Get(_id), _level, 0)) {}

int64_t UserAscendStatusModel::GetUsedPoint() const {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusResetUsedPoint) == 1) {
    if (int64_t counted = UsedPoint(); counted > 0) return counted;
  }
  return PriceUpTo(_level);
}

void UserAscendStatusModel::Upgrade(int32_t addLevel, int64_t point) {
  TellMove("status levels", addLevel);
  _level += addLevel;
  _data->UpdateLevel(_level, addLevel);
  _addedPoint += point;
}

void UserAscendStatusModel::Reset(int32_t addLevel) {
  TellMove("status levels", -_level);
  _level = _pricedLevel = 0;
  _addedPoint = 0;
  _data->UpdateLevel(0, addLevel);
}

Ref<UserAscendStatusEntity> UserAscendStatusModel::ToEntity() const {
  auto entity = New<UserAscendStatusEntity>();
  entity->Level = _level;
  entity->Id = _id;
  entity->Used = UsedPoint();
  return entity;
}

int64_t UserAscendStatusModel::PriceUpTo(int32_t level) const {
  int64_t points = 0;
  for (int32_t bought = 1; bought <= level; ++bought) points += _data->GetPrice(bought);
  return points;
}

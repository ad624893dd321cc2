#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"

#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"
#include "master/growth/VarkelUpgradeMaster.h"

UserVarkelUpgradeModel::UserVarkelUpgradeModel(const Ref<UserVarkelUpgradeEntity>& entity, int32_t addMaxLevel)
    : _id(entity->Id),
      _level(entity->Level),
      _data(New<DataVarkelUpgrade>(VarkelUpgradeMaster::Get(_id), _level, addMaxLevel)) {}

void UserVarkelUpgradeModel::Upgrade(int32_t addLevel) {
  TellMove("hero upgrades", addLevel);
  _level += addLevel;
  _data->UpdateLevel(_level, 1);
}

void UserVarkelUpgradeModel::Reset() {
  TellMove("hero upgrades", -_level);
  _level = 0;
  _data->UpdateLevel(0, 1);
}

void UserVarkelUpgradeModel::UpdateAddMaxLevel(int32_t addMaxLevel) { _data->UpdateAddMaxLevel(addMaxLevel); }

Ref<UserVarkelUpgradeEntity> UserVarkelUpgradeModel::ToEntity() const {
  auto entity = New<UserVarkelUpgradeEntity>();
  entity->Level = _level;
  entity->Id = _id;
  return entity;
}

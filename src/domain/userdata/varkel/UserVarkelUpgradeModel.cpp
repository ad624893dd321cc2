/*
 * Keeps its own copy of a stored record next to a DataVarkelUpgrade built from it, and passes each
 * change of level to both so that they agree. Nothing is stored from here: ToEntity hands out
 * another copy, which the caller has to save.
 */
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"

#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/save/OwnCopy.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"
#include "master/growth/VarkelUpgradeMaster.h"

// _saved must stay declared before _data, whose construction already reads Id() and Level() from
// it.
UserVarkelUpgradeModel::UserVarkelUpgradeModel(const Ref<UserVarkelUpgradeEntity>& entity, int32_t addMaxLevel)
    : _saved(OwnCopy(entity)), _data(New<DataVarkelUpgrade>(VarkelUpgradeMaster::Get(Id()), Level(), addMaxLevel)) {}

int32_t UserVarkelUpgradeModel::Id() const { return _saved->Id; }

int32_t UserVarkelUpgradeModel::Level() const { return _saved->Level; }

void UserVarkelUpgradeModel::Upgrade(int32_t addLevel) {
  TellMove("hero upgrades", addLevel);
  _saved->Level += addLevel;
  _data->UpdateLevel(Level(), 1);
}

void UserVarkelUpgradeModel::Reset() {
  // Told before the level is cleared, since the amount is read from it.
  TellMove("hero upgrades", -Level());
  _saved->Level = 0;
  _data->UpdateLevel(0, 1);
}

void UserVarkelUpgradeModel::UpdateAddMaxLevel(int32_t addMaxLevel) { _data->UpdateAddMaxLevel(addMaxLevel); }

Ref<UserVarkelUpgradeEntity> UserVarkelUpgradeModel::ToEntity() const { return OwnCopy(_saved); }

/*
 * Holds one upgrade's id and level in a data object and changes the level there. Nothing reaches
 * the store by itself: the caller takes a fresh record from `ToEntity` and hands it back.
 */
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"

#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/LevelRefund.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "master/growth/AscendUpgradeMaster.h"

UserAscendUpgradeModel::UserAscendUpgradeModel(const Ref<UserAscendUpgradeEntity>& entity)
    : _data(New<DataAscendUpgrade>(AscendUpgradeMaster::Get(entity->Id), entity->Level)) {}

int32_t UserAscendUpgradeModel::Id() const { return _data->Id(); }

int32_t UserAscendUpgradeModel::Level() const { return _data->Level(); }

// A negative `add` lowers the level: at level 7, `Reset` passes -7 and leaves 0.
void UserAscendUpgradeModel::Upgrade(int32_t add) {
  TellMove("ascension upgrades", add);
  _data->UpdateLevel(Level() + add);
}

void UserAscendUpgradeModel::Reset() { Upgrade(-Level()); }

// Reads the present level, so ask before `Reset`; afterwards the level that was paid for is gone.
List<Ref<DataRewardItem>> UserAscendUpgradeModel::GetUsedItems() const {
  return ProjectUtil::Summed(RefundOfLevels(*_data->PayGroup(), 1, Level()));
}

Ref<UserAscendUpgradeEntity> UserAscendUpgradeModel::ToEntity() const {
  auto entity = New<UserAscendUpgradeEntity>();
  entity->Level = Level();
  entity->Id = Id();
  return entity;
}

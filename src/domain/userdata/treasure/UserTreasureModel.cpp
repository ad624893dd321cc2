/*
 * Copies the box's record and builds the item's data from its id.
 */
#include "domain/userdata/treasure/UserTreasureModel.h"

#include "domain/data/reward/DataItem.h"

UserTreasureModel::UserTreasureModel(const Ref<UserTreasureEntity>& entity)
    : _entity(*entity), _data(New<DataItem>(entity->ItemId, 0)) {}

/*
 * Holds the upgrade records by their Id and gives them to the save under one key. Setting a single
 * record marks the repository as changed, while setting a whole list loads it without that mark. A
 * record from Get is shared, so a change made directly to it shows here at once but marks nothing.
 */
#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"

/// The levels bought with hero points. It hands out the records themselves.
class UserVarkelUpgradeRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "VarkelUpgrade"; }

  List<Ref<UserVarkelUpgradeEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserVarkelUpgradeEntity> Get(int32_t id) const { return _entities.Get(id); }
  void Set(const List<Ref<UserVarkelUpgradeEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserVarkelUpgradeEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
  }

private:
  RecordList<UserVarkelUpgradeEntity, &UserVarkelUpgradeEntity::Id> _entities;
};

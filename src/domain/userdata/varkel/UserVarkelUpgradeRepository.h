#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"

/// The levels bought with hero points. It hands out the records themselves, and goes to the cloud with the account.
class UserVarkelUpgradeRepository : public Object {
public:
  List<Ref<UserVarkelUpgradeEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserVarkelUpgradeEntity> Get(int32_t id) const { return _entities.Get(id); }
  void Set(const List<Ref<UserVarkelUpgradeEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserVarkelUpgradeEntity>& entity) { _entities.Set(entity); }

private:
  RecordList<UserVarkelUpgradeEntity, &UserVarkelUpgradeEntity::Id> _entities;
};

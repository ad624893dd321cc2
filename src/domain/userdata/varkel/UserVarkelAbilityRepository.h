#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/varkel/UserVarkelAbilityEntity.h"

/// The sets of rolled hero abilities. It hands out the records themselves, and goes to the cloud with the account.
class UserVarkelAbilityRepository : public Object {
public:
  List<Ref<UserVarkelAbilityEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserVarkelAbilityEntity> Get(int32_t index) const { return _entities.Get(index); }
  void Set(const List<Ref<UserVarkelAbilityEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserVarkelAbilityEntity>& entity) { _entities.Set(entity); }

private:
  RecordList<UserVarkelAbilityEntity, &UserVarkelAbilityEntity::Index> _entities;
};

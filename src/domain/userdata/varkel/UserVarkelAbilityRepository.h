/*
 * Keeps the ability sets in memory by their number and hands them to the save as one named block.
 * Changes are meant to come back through the single `Set`, which marks them for saving.
 */
#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/varkel/UserVarkelAbilityEntity.h"

/// The sets of rolled hero abilities. It hands out the records themselves.
class UserVarkelAbilityRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "VarkelAbility"; }

  List<Ref<UserVarkelAbilityEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserVarkelAbilityEntity> Get(int32_t index) const { return _entities.Get(index); }
  // Takes the place of all sets at once and marks no change.
  void Set(const List<Ref<UserVarkelAbilityEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserVarkelAbilityEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
  }

private:
  RecordList<UserVarkelAbilityEntity, &UserVarkelAbilityEntity::Index> _entities;
};

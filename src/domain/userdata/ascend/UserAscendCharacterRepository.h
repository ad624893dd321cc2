#pragma once
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/save/RecordList.h"

/// The heroes of the last ascensions. It hands out the records themselves, and reaches the cloud only with whole saves.
class UserAscendCharacterRepository : public Object {
public:
  List<Ref<UserAscendCharacterEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserAscendCharacterEntity> Get(int32_t uid) const { return _entities.Get(uid); }
  void Set(const List<Ref<UserAscendCharacterEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserAscendCharacterEntity>& entity) { _entities.Set(entity); }
  int32_t NextUid() const { return _entities.NextKey(); }
  void Remove(int32_t uid) { _entities.Remove(uid); }

private:
  RecordList<UserAscendCharacterEntity, &UserAscendCharacterEntity::Uid> _entities;
};

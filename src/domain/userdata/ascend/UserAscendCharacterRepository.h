/*
 * Stores hero snapshots under their `Uid` in a `RecordList`, and gives them out one by one, as a
 * list, or as JSON for the save.
 */
#pragma once
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The heroes of the last ascensions. It hands out the records themselves.
class UserAscendCharacterRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "AscendCharacter"; }

  List<Ref<UserAscendCharacterEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserAscendCharacterEntity> Get(int32_t uid) const { return _entities.Get(uid); }
  // Taking in a whole list doesn't mark the store as changed, unlike the single `Set` and
  // `Remove`.
  void Set(const List<Ref<UserAscendCharacterEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserAscendCharacterEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
  }
  // The key for a new record, to be written to its `Uid` before `Set`.
  int32_t NextUid() const { return _entities.NextKey(); }
  void Remove(int32_t uid) {
    _entities.Remove(uid);
    MarkChanged();
  }

private:
  RecordList<UserAscendCharacterEntity, &UserAscendCharacterEntity::Uid> _entities;
};

/*
 * Keeps the stamps in memory by key and hands them to the save as one named block.
 */
#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/stamp/UserTimeStampEntity.h"

/// One stamp a key.
class UserTimeStampRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "TimeStamp"; }

  List<Ref<UserTimeStampEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserTimeStampEntity> Get(const std::string& key) const { return _entities.Get(key); }
  // Replaces the whole list without marking a change; the single `Set` below marks one, so that a
  // new stamp gets saved.
  void Set(const List<Ref<UserTimeStampEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserTimeStampEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
  }

private:
  RecordList<UserTimeStampEntity, &UserTimeStampEntity::Key> _entities;
};

/*
 * Keeps the presets by their index and marks the save as changed when one is written or removed.
 * Loading a whole list marks nothing.
 */
#pragma once
#include "domain/userdata/preset/UserPresetEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The saved loadouts, the one saved last at the end. It hands out the records themselves.
class UserPresetRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Preset"; }

  List<Ref<UserPresetEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserPresetEntity> Get(int32_t index) const { return _entities.Get(index); }
  void Set(const List<Ref<UserPresetEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserPresetEntity>& entity) {
    // The record goes to the end of the list even if its index was in use before, which keeps the
    // order of saving.
    _entities.SetLast(entity);
    MarkChanged();
  }
  void Remove(const Ref<UserPresetEntity>& entity) { Remove(entity->Index); }
  void Remove(int32_t index) {
    // Where no record had this index nothing has changed, so nothing is marked.
    if (_entities.Remove(index) > 0) MarkChanged();
  }

private:
  RecordList<UserPresetEntity, &UserPresetEntity::Index> _entities;
};

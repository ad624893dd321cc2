/*
 * Keeps the counters in memory by key and marks the save as changed when one is written or
 * removed. A count raised outside takes effect only when it is handed back to `Set`.
 */
#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/team/UserStatisticsEntity.h"

/// The counters of the counting skills. It takes and hands out copies.
class UserStatisticsRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Statistics"; }

  List<Ref<UserStatisticsEntity>> GetAll() const { return _entities.GetCopies(); }
  Ref<UserStatisticsEntity> Get(const std::string& key) const { return _entities.GetCopy(key); }
  void Set(const List<Ref<UserStatisticsEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserStatisticsEntity>& entity) {
    // Copied so that later edits to the caller's entity don't reach the store.
    _entities.SetLast(_entities.CopyOf(entity));
    MarkChanged();
  }
  void Remove(const Ref<UserStatisticsEntity>& entity) { Remove(entity->Key); }
  void Remove(const std::string& key) {
    // A key that isn't there changes nothing, so it asks for no save.
    if (_entities.Remove(key) > 0) MarkChanged();
  }
  void Clear() {
    _entities.Clear();
    MarkChanged();
  }

private:
  RecordList<UserStatisticsEntity, &UserStatisticsEntity::Key> _entities;
};

/*
 * Keeps chest growth in memory by key. A single write marks the save as changed and tells the
 * listeners, while loading a whole list does neither.
 */
#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/treasure/UserChestLevelEntity.h"
#include "engine/core/Subject.h"

/// The growth of each kind of chest. It takes and hands out copies.
class UserChestLevelRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "ChestLevel"; }

  List<Ref<UserChestLevelEntity>> GetAll() const { return _entities.GetCopies(); }
  Ref<UserChestLevelEntity> Get(int32_t key) const { return _entities.GetCopy(key); }
  void Set(const List<Ref<UserChestLevelEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserChestLevelEntity>& entity) {
    _entities.Set(_entities.CopyOf(entity));
    MarkChanged();
    // Sent last, so a listener that reads the store back finds the new values. It receives the
    // caller's entity, not the stored copy.
    _subjectUpdate.Send(entity);
  }
  Observable<Ref<UserChestLevelEntity>>& OnUpdate() { return _subjectUpdate; }

private:
  Subject<Ref<UserChestLevelEntity>> _subjectUpdate;
  RecordList<UserChestLevelEntity, &UserChestLevelEntity::Key> _entities;
};

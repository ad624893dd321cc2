/*
 * Keeps the boxes in memory by uid and marks the save as changed on each single write. An edit
 * made directly on a record handed out isn't marked until the record goes through `Set`.
 */
#pragma once
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"

/// The boxes that the player holds unopened. It hands out the records themselves.
class UserTreasureRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Treasure"; }

  List<Ref<UserTreasureEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserTreasureEntity> Get(uint32_t uid) const { return _entities.Get(uid); }
  void Set(const List<Ref<UserTreasureEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserTreasureEntity>& entity) {
    _entities.Set(entity);
    MarkChanged();
  }
  // For a box that no store holds yet; `Set` files one under the uid it already has.
  uint32_t Add(const Ref<UserTreasureEntity>& entity) {
    MarkChanged();
    return _entities.Add(entity);
  }
  void Remove(const Ref<UserTreasureEntity>& entity) {
    // Matched by uid, so a copy of the record serves as well.
    _entities.Remove(entity->Uid);
    MarkChanged();
  }

private:
  RecordList<UserTreasureEntity, &UserTreasureEntity::Uid> _entities;
};

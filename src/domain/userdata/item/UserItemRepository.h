/*
 * Keeps two lists keyed by item id, the counts and the refills, and writes both to the save.
 * Setting a single record marks the save as changed, while setting a whole list only loads it.
 * Item changes also go out to subscribers; refill changes don't.
 */
#pragma once
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// The player's items, handed out as copies, and their refill records, handed out themselves.
class UserItemRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Item"; }
  JsonValue::Members MoreToDB() const override { return {{"RefillItem", _refillEntities.ToDB()}}; }

  List<Ref<UserItemEntity>> GetAll() const { return _entities.GetCopies(); }
  // Null where the list has no record of the item; `UserItemUseCase::GetModel` puts a count of 0
  // in its place.
  Ref<UserItemEntity> Get(int32_t itemId) const { return _entities.GetCopy(itemId); }
  void Set(const List<Ref<UserItemEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserItemEntity>& entity);
  /// A negative count takes away, down to 0.
  void Add(int32_t itemId, int64_t count);

  List<Ref<UserItemRefillEntity>> GetRefillAll() const { return _refillEntities.GetAll(); }
  // A change made to this record is in the list at once, but the save is marked only by a later
  // `Set`.
  Ref<UserItemRefillEntity> GetRefill(int32_t itemId) const { return _refillEntities.Get(itemId); }
  void Set(const List<Ref<UserItemRefillEntity>>& entities) { _refillEntities.Load(entities); }
  void Set(const Ref<UserItemRefillEntity>& entity);

  /// Both carry the item's record as it is afterwards.
  Observable<Ref<UserItemEntity>>& OnUpdate() { return _subjectUpdate; }
  Observable<Ref<UserItemEntity>>& OnAdd() { return _subjectAdd; }

private:
  RecordList<UserItemEntity, &UserItemEntity::ItemId> _entities;
  RecordList<UserItemRefillEntity, &UserItemRefillEntity::ItemId> _refillEntities;
  Subject<Ref<UserItemEntity>> _subjectUpdate, _subjectAdd;
};

/*
 * Stores the advert buffs by `Key` and copies them on the way in and out. A change to a record
 * that was handed out therefore counts only after `Set`.
 */
#pragma once
#include "domain/userdata/buff/UserBuffAdsEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The advert buffs. It takes and hands out copies.
class UserBuffAdsRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "BuffAds"; }

  List<Ref<UserBuffAdsEntity>> GetAll() const { return _entities.GetCopies(); }
  Ref<UserBuffAdsEntity> Get(int32_t key) const { return _entities.GetCopy(key); }
  void Set(const List<Ref<UserBuffAdsEntity>>& entities) { _entities.LoadCopies(entities); }
  void Set(const Ref<UserBuffAdsEntity>& entity) {
    // The caller keeps its own object; later changes to it don't reach the stored one.
    _entities.Set(_entities.CopyOf(entity));
    MarkChanged();
  }

private:
  RecordList<UserBuffAdsEntity, &UserBuffAdsEntity::Key> _entities;
};

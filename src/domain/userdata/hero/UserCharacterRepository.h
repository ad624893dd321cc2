#pragma once
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"

/// The owned heroes, the one stored last at the end. It hands out copies that share the stored record's lists.
class UserCharacterRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Character"; }

  List<Ref<UserCharacterEntity>> GetAll() const { return _entities.GetCopies(); }
  Ref<UserCharacterEntity> Get(uint32_t uid) const { return _entities.GetCopy(uid); }
  Ref<UserCharacterEntity> GetById(int32_t heroId) const;
  void Set(const List<Ref<UserCharacterEntity>>& entities);
  void Set(const Ref<UserCharacterEntity>& entity);
  uint32_t NextUid() const { return _entities.NextKey(); }
  void Remove(const Ref<UserCharacterEntity>& entity) { Remove(entity->Uid); }
  void Remove(uint32_t uid) { _entities.Remove(uid); }

private:
  /// Older saves may hold a hero several times. What was paid for one copy counts for whichever is found or played.
  void ShareGrowth(int32_t heroId);

  RecordList<UserCharacterEntity, &UserCharacterEntity::Uid> _entities;
};

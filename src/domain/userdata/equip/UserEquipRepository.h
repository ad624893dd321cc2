#pragma once
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// Every piece of equipment that the player owns. It hands out the stored records themselves.
class UserEquipRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Equip"; }

  List<Ref<UserEquipEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserEquipEntity> Get(uint32_t uid) const { return _entities.Get(uid); }
  int32_t Count() const { return _entities.Count(); }
  /// Among the pieces of a type, named as the tables do; 0 without any.
  int32_t GetHighestLevel(const std::string& equipType) const;
  Observable<Ref<UserEquipEntity>>& OnAdd() { return _subjectAdd; }

  /// Loads a save: no change is marked, and a null list changes nothing.
  void Set(const List<Ref<UserEquipEntity>>& entities) { _entities.Load(entities); }
  /// The record moves to the end.
  void Set(Ref<UserEquipEntity> entity);
  /// Gives the record a new uid, and tells it.
  uint32_t Add(Ref<UserEquipEntity> entity);
  void Remove(const Ref<UserEquipEntity>& entity) { Remove(entity->Uid); }
  void Remove(uint32_t uid);

private:
  RecordList<UserEquipEntity, &UserEquipEntity::Uid> _entities;
  Subject<Ref<UserEquipEntity>> _subjectAdd;
};

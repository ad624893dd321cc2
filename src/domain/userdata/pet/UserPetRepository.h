#pragma once
#include "domain/userdata/pet/UserPetEntity.h"
#include "domain/userdata/save/RecordList.h"
#include "domain/userdata/save/RepositoryNeedUpdateDB.h"
#include "engine/core/Subject.h"

/// The pets of which the player has had a card. It hands out the records themselves.
class UserPetRepository : public RepositoryNeedUpdateDB {
public:
  JsonValue ToDB() const override { return _entities.ToDB(); }
  std::string KeyDB() const override { return "Pet"; }

  List<Ref<UserPetEntity>> GetAll() const { return _entities.GetAll(); }
  Ref<UserPetEntity> Get(int32_t petId) const { return _entities.Get(petId); }
  void Set(const List<Ref<UserPetEntity>>& entities) { _entities.Load(entities); }
  void Set(const Ref<UserPetEntity>& entity);
  /// Adds cards.
  void Add(int32_t petId, int32_t count);

  /// Sends a record that is new or has got cards by `Add`.
  Observable<Ref<UserPetEntity>>& OnAdd() { return _subjectAdd; }
  /// Sends a record that was written, as after a new level.
  Observable<Ref<UserPetEntity>>& OnSet() { return _subjectSet; }

private:
  RecordList<UserPetEntity, &UserPetEntity::PetId> _entities;
  Subject<Ref<UserPetEntity>> _subjectAdd, _subjectSet;
};

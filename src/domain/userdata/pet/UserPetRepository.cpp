/*
 * Writes pet records, and tells listeners only once the list has changed and is marked for saving.
 */
#include "domain/userdata/pet/UserPetRepository.h"

#include "domain/userdata/log/GoodsMoves.h"

void UserPetRepository::Set(const Ref<UserPetEntity>& entity) {
  // This has to be asked before the write, after which the record would be found in any case.
  bool isNew = !_entities.Get(entity->PetId);
  _entities.Set(entity);
  MarkChanged();
  if (isNew) _subjectAdd.Send(entity);
  _subjectSet.Send(entity);
}

void UserPetRepository::Add(int32_t petId, int32_t count) {
  Ref<UserPetEntity> entity = _entities.Get(petId);
  if (!entity) {
    entity = New<UserPetEntity>();
    entity->PetId = petId;
    // The record goes in with no cards; the count below is added to the same object.
    _entities.Append(entity);
  }
  entity->CardCount += count;
  TellMove("pet cards", count);
  MarkChanged();
  _subjectAdd.Send(entity);
}

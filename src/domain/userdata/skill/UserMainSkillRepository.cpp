/*
 * Puts single skill records and cards into the player's list, tells listeners about new cards and
 * marks the store as changed.
 */
#include "domain/userdata/skill/UserMainSkillRepository.h"

#include "domain/userdata/log/GoodsMoves.h"

void UserMainSkillRepository::Set(const Ref<UserMainSkillEntity>& entity) {
  // Asked before the record goes in, since afterwards every id would be known. Replacing a known
  // record sends nothing, even if its card count differs.
  bool isNew = !_entities.Get(entity->Id);
  _entities.Set(_entities.CopyOf(entity));
  if (isNew) _subjectAdd.Send(entity->Id, entity->Count);
  MarkChanged();
}

void UserMainSkillRepository::Add(int32_t id, int32_t count) {
  Ref<UserMainSkillEntity> entity = _entities.Get(id);
  if (!entity) {
    entity = New<UserMainSkillEntity>();
    entity->Id = id;
    _entities.Append(entity);
  }
  entity->Count += count;
  TellMove("skill cards", count);
  _subjectAdd.Send(id, count);
  MarkChanged();
}

#include "domain/userdata/item/UserItemRepository.h"

void UserItemRepository::Set(const Ref<UserItemEntity>& entity) {
  _entities.Set(_entities.CopyOf(entity));
  MarkChanged();
  _subjectUpdate.Send(entity);
}

void UserItemRepository::Add(int32_t itemId, int64_t count) {
  auto entity = _entities.Get(itemId);
  if (!entity) _entities.Append(entity = New<UserItemEntity>(itemId, 0));
  entity->Count = std::max<int64_t>(0, entity->Count + count);
  MarkChanged();

  auto copy = _entities.CopyOf(entity);
  _subjectAdd.Send(copy);
  _subjectUpdate.Send(copy);
}

void UserItemRepository::Set(const Ref<UserItemRefillEntity>& entity) {
  _refillEntities.Set(entity);
  MarkChanged();
}

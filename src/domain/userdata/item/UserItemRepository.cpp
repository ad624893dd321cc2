/*
 * Every count change here is told as the difference it made and marked for saving before
 * subscribers hear of it, so they find the new count already stored.
 */
#include "domain/userdata/item/UserItemRepository.h"

#include "domain/userdata/log/GoodsMoves.h"

void UserItemRepository::Set(const Ref<UserItemEntity>& entity) {
  const auto before = _entities.Get(entity->ItemId);
  TellMove("item", entity->Count - (before ? before->Count : 0), entity->ItemId);
  _entities.Set(_entities.CopyOf(entity));
  MarkChanged();
  _subjectUpdate.Send(entity);
}

void UserItemRepository::Add(int32_t itemId, int64_t count) {
  auto entity = _entities.Get(itemId);
  if (!entity) _entities.Append(entity = New<UserItemEntity>(itemId, 0));
  // The difference is taken after the floor at 0: with 3 owned and a count of -5, 0 is stored and
  // -3 is told.
  const int64_t before = std::exchange(entity->Count, std::max<int64_t>(0, entity->Count + count));
  TellMove("item", entity->Count - before, itemId);
  MarkChanged();

  auto copy = _entities.CopyOf(entity);
  _subjectAdd.Send(copy);
  _subjectUpdate.Send(copy);
}

void UserItemRepository::Set(const Ref<UserItemRefillEntity>& entity) {
  _refillEntities.Set(entity);
  MarkChanged();
}

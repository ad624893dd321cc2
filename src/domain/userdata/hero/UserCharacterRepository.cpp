/*
 * Stores each hero with lists of its own, so that a caller who goes on changing the lists it
 * passed in doesn't change the save. After a Set, ShareGrowth brings all records of one hero to
 * the same grow level. Only the Set for a single record calls MarkChanged.
 */
#include "domain/userdata/hero/UserCharacterRepository.h"

namespace {

void Detach(List<uint32_t>& list) { list = list ? list.Copy() : List<uint32_t>(); }

/// Holes in a damaged save are left out.
template <class T>
void Detach(List<Ref<T>>& records) {
  // Only the list is new. The records in it stay shared, so whoever changes one must replace it by
  // a copy.
  records = records ? records.Where([](auto& record) { return bool(record); }) : List<Ref<T>>();
}

Ref<UserCharacterEntity> WithOwnLists(const UserCharacterEntity& hero) {
  auto copy = New<UserCharacterEntity>(hero);
  Detach(copy->Equips);
  Detach(copy->Pets);
  Detach(copy->Runes);
  Detach(copy->SelectAbilitySkills);
  Detach(copy->OpenRerolls);
  return copy;
}

}  // namespace

Ref<UserCharacterEntity> UserCharacterRepository::GetById(int32_t heroId) const {
  for (auto& hero : _entities) {
    if (hero->HeroId == heroId) return _entities.CopyOf(hero);
  }
  return nullptr;
}

void UserCharacterRepository::Set(const List<Ref<UserCharacterEntity>>& entities) {
  if (!entities) return;
  _entities.Clear();
  for (auto& hero : entities) {
    if (hero) _entities.Append(WithOwnLists(*hero));
  }
  for (auto& hero : _entities) ShareGrowth(hero->HeroId);
}

void UserCharacterRepository::Set(const Ref<UserCharacterEntity>& entity) {
  _entities.SetLast(WithOwnLists(*entity));
  ShareGrowth(entity->HeroId);
  MarkChanged();
}

void UserCharacterRepository::ShareGrowth(int32_t heroId) {
  const auto copies = _entities.GetAll().Where([heroId](auto& hero) { return hero->HeroId == heroId; });
  // Copies at grow levels 3 and 5 both end at 5, so storing a lower level can't undo a higher one
  // held by another copy.
  int32_t highest = 0;
  for (auto& copy : copies) highest = std::max(highest, copy->GrowLevel);
  for (auto& copy : copies) copy->GrowLevel = highest;
}

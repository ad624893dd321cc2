#include "domain/userdata/hero/UserCharacterRepository.h"

namespace {

void Detach(List<uint32_t>& list) { list = list ? list.Copy() : List<uint32_t>(); }

/// Holes in a damaged save are left out.
template <class T>
void Detach(List<Ref<T>>& records) {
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

int32_t CountRerolls(const UserCharacterEntity& hero) {
  int32_t count = 0;
  for (auto& open : hero.OpenRerolls) count += open->Count();
  return count;
}

bool IsWorthSending(const UserCharacterEntity& hero, const UserCharacterEntity& before) {
  return hero.SelectAbilitySkills.size() != before.SelectAbilitySkills.size() || hero.GrowLevel != before.GrowLevel ||
         CountRerolls(hero) != CountRerolls(before) ||
         std::ranges::any_of(hero.Equips.Items(), [&](uint32_t uid) { return !before.Equips.Contains(uid); });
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
}

void UserCharacterRepository::Set(const Ref<UserCharacterEntity>& entity) {
  Ref<UserCharacterEntity> before = _entities.Get(entity->Uid);
  Ref<UserCharacterEntity> hero = WithOwnLists(*entity);
  _entities.SetLast(hero);
  if (!before || IsWorthSending(*hero, *before)) MarkChanged();
}

/*
 * Writes abilities into rows, one for each, with whom it serves, its text and its unlock level.
 */
#include "ui/hero/select/CharacterLevelAbilityView.h"

#include "base/screen/UIExtension.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataHeroAbility.h"
#include "engine/core/Format.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroAbilityMaster.h"

Task<> CharacterLevelAbilityViewItem::InitializeAsync(Ref<DataHeroAbility> ability) {
  const bool servesAll = ability->ApplyType() == E_AbilityApplyType::All;
  _all->SetActive(servesAll);
  _self->SetActive(!servesAll);
  UIExtension::Set(_desc, ability->Ability()->DescResult());
  // The lock is optional, so a row without one is filled all the same.
  if (_lockRoot) _lockRoot->SetActive(!ability->IsUnLock());
  UIExtension::Set(_unlockLevel, Format("Lv.{0}", ability->Master()->Level));
  co_return;
}

Task<> CharacterLevelAbilityView::InitializeAsync(List<Ref<DataHeroAbility>> abilities) {
  // There are as many rows as abilities, so i stays within the list.
  for (size_t i = 0; auto& row : _caches.Resize(_prefab, abilities.size()))
    co_await row->InitializeAsync(abilities[i++]);
}

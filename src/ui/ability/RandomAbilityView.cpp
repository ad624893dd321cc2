/*
 * Fills one slot, either with an ability, its icon and its level pips, or as an empty one. Both
 * overloads go through `ShowSlot`, which colours the frame by kind and swaps the icon for the
 * empty mark.
 */
#include "ui/ability/RandomAbilityView.h"

#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/SkillEnums.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> RandomAbilityView::InitializeAsync(Ref<DataCharacterAbility> ability, int32_t level, bool showLevel) {
  _data = ability;
  _level = level;
  ShowSlot(E_RandomAbilitySlot(ability->Master()->RandomAbilityType), false);
  if (_levelRoot) _levelRoot->SetActive(showLevel);
  // With `MaxLevel` 5 and level 2 this makes five empty pips and two filled ones. Negative numbers
  // are raised to 0 first, as they would turn into huge counts in `size_t`.
  if (showLevel && _levelPipTemplate && _levelEmptyTemplate) {
    _emptyPips.Resize(_levelEmptyTemplate, size_t(std::max(0, ability->Master()->MaxLevel)));
    _pips.Resize(_levelPipTemplate, size_t(std::max(0, level)));
  }
  co_await UIExtension::LoadIconAsync(_icon, ability);
}

Task<> RandomAbilityView::InitializeAsync(E_RandomAbilitySlot randomAbiltyType) {
  ShowSlot(randomAbiltyType, true);
  if (_levelRoot) _levelRoot->SetActive(false);
  co_return;
}

void RandomAbilityView::ShowSlot(E_RandomAbilitySlot kind, bool isEmpty) {
  GetNode().SetActive(true);
  if (_frame) _frame->SetColor(RandomAbilityTypeColorTable::Get()[kind]);
  if (_empty) _empty->SetActive(isEmpty);
  if (_iconRoot) _iconRoot->SetActive(!isEmpty);
  UIExtension::SetActive(_icon, !isEmpty);
}

/*
 * Shows one upgrade with its level, its present and next value, and the price of the step.
 * Initialize sets what stays the same, icon, name and paying item, then hands over to UpdateView,
 * which is called again after each purchase or change of step.
 */
#include "ui/kit/price/AbilityUpgradeRow.h"

#include "base/screen/UIExtension.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataAbilityUpgrade.h"
#include "engine/core/Format.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/effects/FlashOver.h"

namespace {
/// Without its plus, which would look like a rise.
std::string TotalOf(const DataCharacterAbility& ability) {
  // An ability described as +12% reads 12%.
  std::string value = ability.DescPoint();
  std::erase(value, '+');
  return value;
}
}  // namespace

void AbilityUpgradeRow::Initialize(Ref<DataAbilityUpgrade> upgrade, int32_t payItemId) {
  _payItemId = payItemId;
  UIExtension::LoadIcon(_icon, upgrade->IconLoader(), "VarkelUpgradeIcon", upgrade->Icon());
  UIExtension::Set(_name, upgrade->Name());
  UpdateView(std::move(upgrade));
}

void AbilityUpgradeRow::UpdateView(Ref<DataAbilityUpgrade> upgrade) {
  _upgrade = std::move(upgrade);
  UIExtension::Set(_level, Format("Lv.{0}/{1}", _upgrade->Level(), _upgrade->MaxLevel()));
  // At level 0 nothing has been bought, so a plain 0 stands in place of the ability's text.
  UIExtension::Set(_current, _upgrade->Level() == 0 ? "0" : TotalOf(*_upgrade->Ability()));

  const bool hasNext = !_upgrade->IsMaxLevel();
  UIExtension::SetActive(_button, hasNext);
  _nextRoot->SetActive(hasNext);
  // At the cap the price and next value are left untouched, as their node is hidden.
  if (!hasNext) return;
  _price->Show(_payItemId, _upgrade->Price());
  UIExtension::Set(_next, TotalOf(*_upgrade->AbilityNextLevel()));
}

void AbilityUpgradeRow::UpgradeEffect() { FlashOver(_glowEffect, _tw); }

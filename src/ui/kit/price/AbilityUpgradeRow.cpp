#include "ui/kit/price/AbilityUpgradeRow.h"

#include "base/screen/UIExtension.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataAbilityUpgrade.h"
#include "engine/core/Easing.h"
#include "engine/core/Format.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/widgets/Graphic.h"

void FlashOver(const Handle<Image>& overlay, std::optional<Tween>& running) {
  if (running) running->Kill();
  overlay->GetNode().SetActive(true);
  overlay->SetAlpha(1);
  running = FadeTo(Handle<Graphic>(overlay), 0, 0.15f).Ease(Easing::Linear).Wait(0.1f).On(Clock::Real);
}

void AbilityUpgradeRow::Show(Ref<DataAbilityUpgrade> upgrade, int32_t payItemId) {
  _upgrade = std::move(upgrade);
  _payItemId = payItemId;
  UIExtension::Set(_name, _upgrade->Name());
  UIExtension::SetActive(_glowEffect, false);
  UpdateView();
}

void AbilityUpgradeRow::UpdateView() {
  if (!_upgrade->Ability()) return;
  UIExtension::Set(_level, Format("Lv.{0}/{1}", _upgrade->Level(), _upgrade->MaxLevel()));
  std::string value = _upgrade->Level() == 0 ? "0" : _upgrade->Ability()->DescPoint();
  std::erase(value, '+');
  UIExtension::Set(_current, value);

  const bool hasNext = !_upgrade->IsMaxLevel();
  UIExtension::SetActive(_button, hasNext);
  _nextRoot->SetActive(hasNext);
  if (!hasNext) return;
  _price->Show(_payItemId, _upgrade->Price());
  UIExtension::Set(_next, _upgrade->AbilityNextLevel()->DescPoint());
}

void AbilityUpgradeRow::UpgradeEffect() { FlashOver(_glowEffect, _tw); }

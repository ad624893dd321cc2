/*
 * Fills a cell from a piece of equipment or clears it. Both public fills share InitializeCommon
 * and differ in whether the caller can wait for the icon. The data is kept so that UpdateView can
 * redraw the levels later without a new fill.
 */
#include "ui/kit/icons/EquipIconView.h"

#include "base/screen/LookTables.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "engine/core/Format.h"
#include "master/define/EquipEnums.h"
#include "ui/kit/UIExtensionIcons.h"

void EquipIconView::Initialize(Ref<DataEquip> data, bool showLevel, bool islock) {
  InitializeCommon(data, showLevel, islock);
  UIExtension::LoadIcon(_icon, data);
}

Task<> EquipIconView::InitializeAsync(Ref<DataEquip> data, bool showLevel, bool islock) {
  InitializeCommon(data, showLevel, islock);
  return UIExtension::LoadIconAsync(_icon, data);
}

void EquipIconView::InitializeCommon(Ref<DataEquip> data, bool showLevel, bool islock) {
  // Both fields must be set before UpdateView, which reads them on its way through UpdateLevel.
  _isShowLevel = showLevel;
  _data = data;
  Show(_emptyRoot, false);
  UpdateView(islock);

  // Runes use their grade as the index, the rest their grade less one: grade 3 takes entry 3 or
  // entry 2. Equipment other than runes therefore needs a grade of at least 1.
  _frame->SetSprite(data->EquipType() == E_EquipType::Rune ? EquipRuneFrameTable::Get()[data->Grade()]
                                                           : EquipFrameTable::Get()[data->Grade() - 1]);
  const auto* weapon = dynamic_cast<DataEquipWeapon*>(data.get());
  Show(_subTypeRoot, weapon != nullptr);
  if (weapon) _subType->SetSprite(EquipWeaponIconTable::Get()[weapon->WeaponType()]);
}

// Needs a filled cell, as SetEmpty clears the data that is read here.
void EquipIconView::UpdateView() {
  UpdateLevel(_data->Level());
  Show(_overLevelRoot, _data->OverLevel() > 0);
  UIExtension::Set(_overLevel, Format("+{0}", _data->OverLevel()));
}

void EquipIconView::UpdateView(bool islock) {
  UpdateView();
  Show(_lock, islock);
}

void EquipIconView::UpdateLevel(int32_t level) {
  // A piece that can't go beyond level 1 shows no level, nor does one at level 0. _isShowLevel
  // hides only the root; the text is set all the same.
  const bool hasLevel = _level && _data->MaxLevel() > 1 && level > 0;
  UIExtension::Set(_level, hasLevel ? Format("+{0}", level) : "");
  Show(_levelRoot, hasLevel && _isShowLevel);
}

void EquipIconView::SetEmpty() {
  _data = nullptr;
  _frame->SetSprite(_emptyFrame);
  UIExtension::SetActive(_icon, false);
  for (auto& mark : {_levelRoot, _overLevelRoot, _subTypeRoot, _lock}) Show(mark, false);
  Show(_emptyRoot, true);
  UIExtension::Set(_level, "");
}

void EquipIconView::Shiny(bool enable) { enable ? _shiny->PlayShine(0.7f, 1.2f) : _shiny->StopShine(); }

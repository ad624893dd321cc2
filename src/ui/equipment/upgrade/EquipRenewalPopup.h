#pragma once
#include "master/define/E_Localize.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/upgrade/EquipWorkPopup.h"
#include "ui/equipment/upgrade/RunePrice.h"

/// Rolls all sub skills of a piece anew, for runes and epic pieces of its type, and closes.
class EquipRenewalPopup : public EquipMaterialPopup {
public:
  EquipRenewalPopup() : EquipMaterialPopup(epicGrade, E_Localize::EquipRenewalTipDesc) {}

private:
  static constexpr int32_t epicGrade = 4;  // of the materials, and of the table that is rolled

  Task<> PrepareAsync() override;
  void AnswerButton();
  Task<> Upgrade();
  Task<bool> ConfirmAndApplyAsync(int32_t skillTable);

  Handle<AbilityView> _abilityView;
  Handle<RunePrice> _runes;
  FIELDS(_abilityView, _runes)
};

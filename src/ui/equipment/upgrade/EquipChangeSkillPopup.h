#pragma once
#include "domain/userdata/equip/UserEquipModel.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/upgrade/EquipWorkPopup.h"
#include "ui/equipment/upgrade/RunePrice.h"
#include "ui/kit/icons/EquipIconView.h"

/// Moves a main skill from a mythic piece, which is used up, in place of one of the target's; or undoes that. A piece
/// carries one such skill at most. Either ends with the window closed.
class EquipChangeSkillPopup : public EquipWorkPopup {
public:
  EquipChangeSkillPopup() : EquipWorkPopup(6, E_Localize::EquipChangeSkillTip) {}

private:
  Task<> PrepareAsync() override;
  bool IsOffered(uint32_t uid) const override;
  void Pick(EquipListViewItem& cell) override;

  void ResetMaterials();
  void ChooseOut(const AbilityView::Row& row);
  void ChooseIn(const AbilityView::Row& row);
  void UpdateButton();
  bool WouldOverlap() const;
  Task<> Upgrade();
  void Apply(int64_t refund);
  Task<> ResetAsync();
  Task<> UpdateEquipProcessAndClose();

  Ref<UserEquipModel> _materialEquipModel;
  AbilityView::Row _outAbility, _inAbility;

  Handle<AbilityView> _currentAbilityView, _materialAbilityView;
  Handle<EquipIconView> _materialIconView;
  Handle<Node> _emptyRoot;
  Handle<RunePrice> _runes;
  Handle<Button> _execute, _reset;
  FIELDS(_currentAbilityView, _materialAbilityView, _materialIconView, _emptyRoot, _runes, _execute, _reset)
};

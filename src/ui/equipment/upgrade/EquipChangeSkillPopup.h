#pragma once
#include "master/define/E_Localize.h"
#include "ui/equipment/upgrade/EquipWorkPopup.h"

/// Moves a main skill from a mythic piece, which is used up, in place of one of the target's; or undoes that. A piece
/// carries one such skill at most. Either ends with the window closed.
class EquipChangeSkillPopup : public EquipWorkPopup {
public:
  EquipChangeSkillPopup()
      : EquipWorkPopup({E_Contents::EquipChangeSkillSystem, E_Localize::EquipChangeSkillTip}, 6,
                       "Equip ChangeSkill Upgrade", E_LogEvent::UseRune) {}

private:
  Offer CurrentOffer() const override;
  void Listen() override;
  bool IsOffered(uint32_t uid) const override { return !EquipActions::IsWorn(uid); }
  void Pick(EquipListViewItem& cell) override;
  bool IsReady() const override { return _inAbility && _outAbility; }
  Task<bool> MayBeginAsync() override;

  void ChooseOut(const AbilityView::Row& row);
  void Choose(AbilityView::Row& choice, const AbilityView::Row& row);
  Change Move(const Pieces& materials) const;
  Task<> ResetAsync();

  AbilityView::Row _outAbility, _inAbility;

  Handle<AbilityView> _materialAbilityView;
  Handle<Node> _materialRoot, _emptyRoot;  // the latter until there is a material
  Handle<Button> _reset;
  FIELDS(_materialAbilityView, _materialRoot, _emptyRoot, _reset)
};

#pragma once
#include "master/define/E_Localize.h"
#include "ui/equipment/upgrade/EquipWorkPopup.h"

/// Makes an epic piece legendary; for one that is, rolls the over skills that aren't locked, and leads to the higher
/// grades.
class EquipGradeUpPopup : public EquipWorkPopup {
public:
  EquipGradeUpPopup()
      : EquipWorkPopup({E_Contents::EquipLegend, E_Localize::EquipGradeUpPopupTip}, 4, "EquipLegend Upgrade",
                       E_LogEvent::UseRune) {}

private:
  std::vector<Part> Parts() const override;
  Offer CurrentOffer() const override;
  void Listen() override;
  Task<bool> MayBeginAsync() override;
  Task<> ResetMaterials() override;
  template <class Window>
  Task<> OpenHigherGrade();

  Handle<Node> _abilityViewRoot;
  Handle<Button> _mythicButton, _abyssButton;
  FIELDS(_abilityViewRoot, _mythicButton, _abyssButton)
};

/// Makes a legendary piece mythic, with a second over skill, and closes.
class EquipGradeUpMythicPopup : public EquipWorkPopup {
public:
  EquipGradeUpMythicPopup()
      : EquipWorkPopup({E_Contents::EquipMythic, E_Localize::EquipGradeUpMythicTip}, 5, "EquipGradeUpMythic Upgrade",
                       E_LogEvent::UseRuneMythic) {}

private:
  Offer CurrentOffer() const override;
};

/// Makes a mythic piece abyssal, or rolls its abyss skill anew: one of the main skills of the materials.
class EquipGradeUpAbyssPopup : public EquipWorkPopup {
public:
  EquipGradeUpAbyssPopup()
      : EquipWorkPopup({E_Contents::EquipAbyss, E_Localize::EquipGradeUpAbyssTip}, 6, "EquipGradeUpAbyss Upgrade",
                       E_LogEvent::UseRuneAbyss) {}

private:
  Offer CurrentOffer() const override;
  /// Shows the effect that would be replaced.
  Task<> ResetMaterials() override;
};

/// Rolls all sub skills of a piece anew, and closes.
class EquipRenewalPopup : public EquipWorkPopup {
public:
  EquipRenewalPopup()
      : EquipWorkPopup({E_Contents::EquipRenewal, E_Localize::EquipRenewalTipDesc}, 4, "EquipRenewal",
                       E_LogEvent::UseEquipRenewal) {}

private:
  Offer CurrentOffer() const override;
};

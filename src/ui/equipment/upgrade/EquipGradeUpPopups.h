#pragma once
#include <functional>

#include "domain/userdata/log/E_LogEvent.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/upgrade/EquipWorkPopup.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataPay;
struct UserEquipSkill;

/// What the three windows share that raise a piece above its row's grade, or roll anew what that gave it.
class EquipGradeUpBase : public EquipMaterialPopup {
protected:
  /// What a window offers for the target as it is now.
  struct Offer {
    int32_t MaterialCount = 0, PayId = 0;
    E_Localize Tip{}, Caption{}, Question{}, QuestionWithRefund{};
    bool IsReported = true;  ///< To the battle, as a grade-up.
  };
  /// Puts what was drawn into the target.
  using Change = std::function<void()>;

  EquipGradeUpBase(int32_t targetGrade, E_Localize tip, std::string action, E_LogEvent event)
      : EquipMaterialPopup(targetGrade, tip), _action(std::move(action)), _event(event) {}

  virtual Offer CurrentOffer() const = 0;
  virtual bool IsPossible() const { return SkillTable(overSkillGrade).has_value(); }
  /// The window's own objections, before the common question.
  virtual Task<bool> MayBeginAsync() { co_return true; }
  /// Empty where nothing can be drawn; it comes before the payment, so that costs nothing.
  virtual Change Draw(const EquipActions::Pieces& materials) const = 0;
  /// The result has been looked at.
  virtual Task<> GoOnAsync();

  Task<> PrepareAsync() override;
  void OnClosing() override;
  void ResetMaterials();
  void ShowHoldings() const;
  /// Null where the table has none.
  Ref<UserEquipSkill> DrawOverSkill() const;

private:
  static constexpr int32_t overSkillGrade = 5;

  Task<> Upgrade();
  Task<bool> ConfirmAndApplyAsync();

  Offer _offer;
  Ref<DataPay> _pay;
  std::string _action;
  E_LogEvent _event;
  Handle<Text> _levelupText;
  Handle<PayNeedCountView> _payView;
  FIELDS(_levelupText, _payView)
};

/// Makes an epic piece legendary; for one that is, rolls the over skills that aren't locked, and leads to the higher
/// grades.
class EquipGradeUpPopup : public EquipGradeUpBase {
public:
  EquipGradeUpPopup()
      : EquipGradeUpBase(4, E_Localize::EquipGradeUpPopupTip, "EquipLegend Upgrade", E_LogEvent::UseRune) {}

private:
  Offer CurrentOffer() const override;
  Task<bool> MayBeginAsync() override;
  Change Draw(const EquipActions::Pieces& materials) const override;
  Task<> PrepareAsync() override;
  Task<> GoOnAsync() override;
  Task<> ShowModeAsync();
  template <class Window>
  Task<> OpenHigherGrade();

  Handle<AbilityView> _abilityView;
  Handle<Node> _abilityViewRoot;
  Handle<Button> _mythicButton, _abyssButton;
  FIELDS(_abilityView, _abilityViewRoot, _mythicButton, _abyssButton)
};

/// Makes a legendary piece mythic, with a second over skill, and closes.
class EquipGradeUpMythicPopup : public EquipGradeUpBase {
public:
  EquipGradeUpMythicPopup()
      : EquipGradeUpBase(5, E_Localize::EquipGradeUpMythicTip, "EquipGradeUpMythic Upgrade",
                         E_LogEvent::UseRuneMythic) {}

private:
  Offer CurrentOffer() const override;
  Change Draw(const EquipActions::Pieces& materials) const override;
  Task<> GoOnAsync() override;
};

/// Makes a mythic piece abyssal, or rolls its abyss skill anew: one of the main skills of the materials.
class EquipGradeUpAbyssPopup : public EquipGradeUpBase {
public:
  EquipGradeUpAbyssPopup()
      : EquipGradeUpBase(6, E_Localize::EquipGradeUpAbyssTip, "EquipGradeUpAbyss Upgrade", E_LogEvent::UseRuneAbyss) {}

private:
  Offer CurrentOffer() const override;
  bool IsPossible() const override { return true; }
  Change Draw(const EquipActions::Pieces& materials) const override;
};

#pragma once
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/HoldToRepeat.h"
#include "ui/kit/effects/GrowthEffect.h"
#include "ui/kit/icons/SkillIconView.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataMainSkill;
class DataPay;
class UserMainSkillModel;

/// One main skill. The player's own can be levelled, reset and awakened here; whoever opened the window equips it.
class SkillDetailPopup : public PopupBase {
public:
  enum class Wish { None = 0, Equip = 2, UnEquip = 3 };
  struct Answer {
    bool IsUpdated = false;  ///< Its level or awakening has changed, and is stored.
    Wish Action = Wish::None;
  };

  Task<Answer> ShowAsync(Ref<UserMainSkillModel> skill);
  /// To be looked at only.
  Task<> ShowAsync(Ref<DataMainSkill> skill);

private:
  void OfferButtons();
  void UpdateView();
  /// Where no buttons stand below them.
  void ShowAllFacts();
  void Describe(const DataMainSkill& skill);
  Ref<DataPay> Price() const;
  void Store();

  Task<> LevelUpAsync();
  Task<> ResetAsync();
  Task<> AwakenAsync();

  Ref<UserMainSkillModel> _skill;
  bool _isUpdated = false, _isResetting = false;
  HoldToRepeat _hold;

  Handle<SkillIconView> _iconView;
  Handle<GrowthEffect> _fxLevelUp;
  Handle<ScrollView> _facts;  // as high for each skill that has buttons below it, so that these stay in their places
  Handle<Node> _haveRoot, _passiveRoot, _upgradeTip, _learnTip, _newMark;
  Handle<Text> _passiveText, _abilityText, _propertyText, _skillLevelText, _titleText;
  Handle<Button> _levelup, _awakeButton, _equip, _unEquip, _reset, _closeButton;
  Handle<EventTriggerHandler> _levelupTouch;
  Handle<PayNeedCountView> _payView;
  FIELDS(_facts, _iconView, _fxLevelUp, _haveRoot, _passiveRoot, _upgradeTip, _learnTip, _newMark, _passiveText,
         _abilityText, _propertyText, _skillLevelText, _titleText, _levelup, _levelupTouch, _awakeButton, _equip,
         _unEquip, _reset, _closeButton, _payView)
};

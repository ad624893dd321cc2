#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Routine.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/equipment/EquipViews.h"
#include "ui/kit/icons/EquipIconView.h"

enum class E_CharacterStatus : int32_t;
class UserEquipModel;

/// Something that an over level raises: what it is, and what the next level makes of it. Its piece is `RubyBonus`.
class RubyBonusView : public Component {
  Handle<Node> _changeRoot, _normalRoot;
  Handle<Text> _changeText, _beforeText, _afterText, _normalText;
  Handle<Image> _statusIcon;
  FIELDS(_changeRoot, _normalRoot, _changeText, _beforeText, _afterText, _normalText, _statusIcon)

public:
  /// The bonuses are tenths. It hides, and answers false, where neither is above 0.
  bool Show(const std::string& name, E_CharacterStatus status, int32_t now, int32_t next, bool canRise);
  void Write(const std::string& name, E_CharacterStatus status, const std::string& now, const std::string& next,
             bool rises);
};

/// Sells attempts at a piece's next over level for rubies, and the way back to level 0 with the rubies returned.
class EquipRubyUpgradePopup : public PopupBase {
public:
  /// Answers whether the piece was stored anew; its wearer's stats are the caller's to update.
  Task<bool> ShowAsync(Ref<UserEquipModel> userEquipModel);

private:
  // Of the step to the next over level; what is shown and what is rolled both come from here.
  int32_t Price() const;
  int32_t Chance() const;  ///< In thousandths.
  bool CanRise() const;

  void UpdateView();
  Task<> UpgradeAsync();
  bool Attempt();
  void Store();
  Routine PlayAnimation(bool isSuccess);
  Task<> ResetAsync();
  Task<bool> PayResetAsync(bool withItem);
  Task<> ReturnRubiesAsync();

  Ref<UserEquipModel> _equip;
  bool _isUpdateEquip = false;

  Handle<EquipIconView> _before, _after;
  Handle<RubyBonusView> _stat, _ability, _abilitySub;
  Handle<Node> _success, _abiltyLockRoot;
  Handle<AnimationClipPlayer> _animation;
  Handle<CanvasGroup> _failRoot;
  Handle<Text> _successRate;
  Handle<CostButton> _upgrade;
  Handle<Button> _close, _abilityLockButton;
  Maybe<Button> _reset, _info;
  FIELDS(_before, _after, _stat, _ability, _abilitySub, _success, _abiltyLockRoot, _animation, _failRoot, _successRate,
         _upgrade, _close, _abilityLockButton, _reset, _info)
};

/// Asks how the reset of an over level is to be paid.
class RubyResetPopup : public PopupBase {
  Handle<Text> _desc;
  Handle<EquipIconView> _before, _after;
  FIELDS(_desc, _before, _after)

public:
  enum class Result { Cancel, PayItem, PayGem };

  Task<Result> ShowAsync(Ref<UserEquipModel> userEquipModel, int64_t returnRuby);
};

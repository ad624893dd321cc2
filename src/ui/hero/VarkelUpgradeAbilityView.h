#pragma once
#include <optional>
#include <vector>

#include "engine/core/Subject.h"
#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/TabButtonController.h"
#include "ui/kit/HoldToRepeat.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataCharacterAbility;
class UserItemModel;
class UserVarkelAbilityModel;
class UserVarkelAbilityUseCase;

/// One slot for a trait: filled, empty, or shut until a level is reached.
class VarkelUpgradeAbilityViewItem : public Component {
public:
  /// `isLock`: the slot's level isn't reached. The player's own lock is the ability's.
  void Initiailze(Ref<DataCharacterAbility> ability, bool showAnimation, bool isLock);
  void SetLock(int32_t needLevel);
  void SetEmpty();
  void UpdateView();
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }
  /// Without a sound.
  Observable<>& OnClick() { return _button->OnClick(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(_button); }

private:
  void ShowTrait(bool shows);

  Ref<DataCharacterAbility> _ability;
  std::optional<Tween> _tw;

  Handle<Text> _abilityText, _lockText;
  Handle<Node> _lock, _unlock, _lockRoot, _emptyRoot;
  Handle<Image> _effect;
  Handle<Button> _button;
  std::vector<Handle<Node>> _invisibleForLock;
  FIELDS(_abilityText, _lock, _unlock, _lockRoot, _lockText, _emptyRoot, _effect, _button, _invisibleForLock)
};

/// Rolls the hero's traits anew for dice, all but those that the player has locked. A held button rolls on until a rare
/// one comes. There are several sets of traits, of which the shown one is in force.
class VarkelUpgradeAbilityView : public Component {
public:
  enum class Roll { StoppedAtRare = -2, Refused = -1, Common = 0, Rare = 1 };

  /// As often as one likes; `slot` is the number of the set.
  Task<> InitializeAsync(int32_t slot);
  void UpdateSlot(const Ref<UserVarkelAbilityModel>& model);
  /// One roll, unsaved. With `forceExecute` it goes over a rare trait too.
  Roll Execute(bool isFastMode, bool forceExecute);
  /// Whether the next roll would take a rare trait away.
  bool CheckRareAbility(int32_t unlockCount) const;
  int32_t UpdatePrice();
  int32_t GetSlotLockCount() const;

private:
  void WireControls();
  void ReadDice();
  void ChangeSet(int32_t index);
  void ToggleLock(int32_t index);
  void ToggleRarePass();
  void UpdateHero();

  std::optional<Roll> Refusal(int32_t unlockCount, int32_t price, bool forceExecute);
  void LogRoll(int32_t price, int32_t rolled, bool isRare) const;
  Task<> RollByClickAsync();
  void Press();
  void Release();

  Ref<UserVarkelAbilityUseCase> _useCase;
  Ref<UserVarkelAbilityModel> _currentModel;
  Ref<UserItemModel> _dice;
  RowCopies<VarkelUpgradeAbilityViewItem> _caches;
  Subscriptions _disposeButton;
  HoldToRepeat _hold;
  bool _isWired = false;

  Handle<TabButtonController> _tab;
  Handle<Text> _currentCount;
  Handle<Image> _itemIcon;
  Handle<VarkelUpgradeAbilityViewItem> _template;
  Handle<Button> _button, _info, _rarePass;
  Handle<PayNeedCountView> _price;
  Handle<Node> _rarePassMark;
  Handle<EventTriggerHandler> _levelUpTriggerHandler;
  FIELDS(_tab, _currentCount, _itemIcon, _template, _button, _info, _price, _rarePass, _rarePassMark,
         _levelUpTriggerHandler)
};

#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/RawImage.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/hero/select/CharacterLevelAbilityView.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/PetIconView.h"

class UICharacter3DView;
class UserCharacterModel;
class UserDataModel;
class UserPetModel;

/// One pet of the list. It shines while its cards would unlock it.
class PetSelectPopupViewItem : public Component {
public:
  Task<> InitializeAsync(Ref<UserPetModel> pet, bool isEquiped);
  void UpdateView();
  void CheckLevelUp();
  void Focus(bool enable) { _focus->SetActive(enable); }
  const Ref<UserPetModel>& Model() const { return _model; }
  Observable<>& OnClick() { return _iconView->OnClick(); }

private:
  Ref<UserPetModel> _model;

  Handle<PetIconView> _iconView;
  Handle<Node> _focus, _locked;
  Maybe<Node> _equiped;
  Handle<Effect> _shiny;
  FIELDS(_iconView, _focus, _equiped, _locked, _shiny)
};

/// All pets, for one slot of the hero: to look at, to raise with their cards, and to take along.
class PetSelectPopup : public PopupBase {
public:
  /// True where the slot has changed.
  Task<bool> ShowAsync(int32_t slot);
  /// Into the window's slot, and on to the field.
  Task<> ChangePetAsync(Ref<UserPetModel> pet);

private:
  int32_t PetInSlot() const;
  void SelectView(const Handle<PetSelectPopupViewItem>& item);
  void UpdateView(const UserPetModel& pet);
  Task<> ChangeAsync();
  void Upgrade();
  void UnEquip();

  int32_t _currentSlot = 0;
  RowCopies<PetSelectPopupViewItem> _caches;
  Handle<PetSelectPopupViewItem> _currentFocusView;
  Handle<UICharacter3DView> _view3d;
  Subscription _disposeChange;
  Completion<> _changed;

  Handle<ScrollView> _list;
  Handle<PetSelectPopupViewItem> _template;
  Handle<CharacterLevelAbilityView> _abilityView;
  Handle<RawImage> _characterImage;
  Handle<Button> _btn_close, _btn_unEquip, _btn_change, _btn_upgrade, _btn_tip;
  Handle<Text> _title, _currentLevel, _currentPetDesc, _mainAttackType, _mainAttack, _whyNoUpgrade;
  Handle<Node> _currentLevelRoot;
  Maybe<Text> _currentPetCount;
  Maybe<Slider> _currentPetlevelSlider;
  FIELDS(_list, _template, _abilityView, _title, _characterImage, _btn_close, _btn_unEquip, _btn_change, _btn_upgrade,
         _btn_tip, _currentLevelRoot, _currentLevel, _currentPetCount, _currentPetlevelSlider, _currentPetDesc,
         _mainAttackType, _mainAttack, _whyNoUpgrade)
};

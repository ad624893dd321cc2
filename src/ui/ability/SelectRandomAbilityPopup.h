#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/ability/RandomAbilityView.h"

class UserCharacterModel;
class UserDataModel;
struct UserEquipSkill;

class SelectRandomAbilityPopupItem : public Component {
public:
  Task<> InitializeAsync(Ref<DataCharacterAbility> ability);
  void Focus(bool enable) { _focus->SetActive(enable); }
  Observable<>& OnClick() { return _selectRandomAbView->OnClick(); }
  const Ref<DataCharacterAbility>& Data() const { return _selectRandomAbView->Data(); }

private:
  Handle<RandomAbilityView> _selectRandomAbView;
  Handle<Node> _focus;
  FIELDS(_selectRandomAbView, _focus)
};

/// Lays out all abilities of the hero's deck that a table allows. Only a confirmed choice closes it.
class SelectRandomAbilityPopup : public PopupBase {
public:
  /// The caller stores the answer. It is null where there was nothing to choose from.
  Task<Ref<UserEquipSkill>> ShowAsync(int32_t equipSkillTable, Ref<UserDataModel> userDataModel,
                                      Ref<UserCharacterModel> characterModel);

private:
  void InitializeView(const AbilityList& offers);
  void Choose(Handle<SelectRandomAbilityPopupItem> cell);
  void UpdateDesc(const Ref<DataCharacterAbility>& ability);

  Handle<SelectRandomAbilityPopupItem> _current;

  Handle<SelectRandomAbilityPopupItem> _template;
  Handle<RandomAbilityView> _selectRandomAbView;
  Handle<Node> _emptyRoot, _infoRoot;
  Handle<Button> _confirm;
  Handle<Text> _desc, _skillName, _skillProperty;
  FIELDS(_template, _selectRandomAbView, _emptyRoot, _infoRoot, _confirm, _desc, _skillName, _skillProperty)
};

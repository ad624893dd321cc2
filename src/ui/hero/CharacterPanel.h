#pragma once
#include <vector>

#include "base/screen/TutorialBox.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/hero/CharacterView.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"

enum class E_EquipSlot : int32_t;
class UserDataModel;

/// The button of one preset.
class CharacterPanelPresetViewItem : public Component {
public:
  void Initialize(int32_t presetIndex);
  int32_t Index() const { return _index; }
  Observable<>& OnClick() { return _button->OnClick(); }

private:
  int32_t _index = 0;

  Handle<Text> _txt;
  Handle<Button> _button;
  FIELDS(_txt, _button)
};

/// The hero's tab of the main screen, and the way to all that makes the hero stronger.
class CharacterPanel : public BattlePanelBase {
public:
  /// That of the battle screen, which is filled at its first use.
  static Task<Handle<CharacterPanel>> GetCharacterPanel();

  /// Once; the panel is hidden afterwards.
  Task<> InitializeAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> userCharacterModel);
  Task<> UpdateAsync();
  void InvokeCharacterButton() { _characterIconView->Button()->Click(); }

  // Pointers for whom a mission sends here.
  void PlayEquipTutorial(int32_t slot);
  void PlayCharacterSelect() { _tutorialCharacter->Play(PointerSeconds).Forget(); }
  /// Shows the pets, one of which may be called into this slot.
  Task<> SelectPetAsync(int32_t slot);
  const Handle<TutorialBox>& ToturialVarkelBox() const { return _tutorialVarkelUpgrade; }

protected:
  Task<> OnShowAsync() override;

private:
  static constexpr float PointerSeconds = 3.5f;

  void FollowHero();
  void WireButtons();
  void WirePresets();
  void WireRunes();
  void ShowLevel();
  void OfferVarkelUpgrade();
  void CheckGrowLevelNew();

  Task<> SelectHeroAsync();
  Task<> GrowAsync();
  Task<> TrainAsync();
  Task<> OpenRunesAsync();
  Task<> OpenEquipAsync(E_EquipSlot slot, Ref<UserEquipModel> equip);
  Task<> UnlockPetSlotAsync();
  Task<> UsePresetAsync(int32_t index);

  Ref<UserCharacterModel> _character;
  Ref<UserDataModel> _userModel;
  RowCopies<CharacterPanelPresetViewItem> _presets;
  bool _isPopupOn = false;

  Handle<CharacterView> _characterView;
  Handle<CharacterIconView> _characterIconView;
  Handle<Button> _btnRandomAbility, _btnvarkelUpgrade, _btnCharacerUpgrade, _btnRune, _btnStatusInfo;
  Handle<Node> _runeNew, _growLevelNew, _presetRoot;
  Handle<CharacterPanelPresetViewItem> _template;
  Handle<Text> _level;
  Handle<TutorialBox> _tutorialVarkelUpgrade, _tutorialCharacter;
  std::vector<Handle<TutorialBox>> _tutorialBoxEquips;
  FIELDS(_characterView, _characterIconView, _btnRandomAbility, _btnvarkelUpgrade, _btnCharacerUpgrade, _btnRune,
         _runeNew, _template, _presetRoot, _level, _growLevelNew, _btnStatusInfo, _tutorialVarkelUpgrade,
         _tutorialCharacter, _tutorialBoxEquips)
};

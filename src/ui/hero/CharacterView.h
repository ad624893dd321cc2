#pragma once
#include <vector>

#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/hero/CharacterEquipsView.h"
#include "ui/hero/CharacterPetViewItem.h"
#include "ui/hero/HeroPictureView.h"
#include "ui/kit/icons/CharacterStatusView.h"
#include "ui/kit/icons/UICharacter3DView.h"

enum class E_EquipSlot : int32_t;
class DataCharacterHero;
class UserCharacterModel;
class UserDataModel;

/// One hero with its level, stats, equipment and pets: the player's, whose level and stats it follows, or anybody's
/// from plain data. Its piece is `HeroSheet`.
class CharacterView : public Component {
public:
  // One of these two, once.
  Task<> InitializeAsync(Ref<UserCharacterModel> characterModel, Ref<UserDataModel> user);
  Task<> InitializeAsync(Ref<DataCharacterHero> characterHero);

  Task<> UpdateByUserCharacterAsync(Ref<UserCharacterModel> data, Ref<UserDataModel> user);
  Task<> UpdateDataCharacterAsync(Ref<DataCharacterHero> data);
  void UpdateLevelInfo(const Ref<UserCharacterModel>& characterModel);
  /// The stats and the level.
  void UpdateStatus(const Ref<UserCharacterModel>& characterModel);
  Task<> RefreshEquips(Ref<UserCharacterModel> characterModel, E_EquipSlot slot);

  const Handle<UICharacter3DView>& Character3DView() const { return _picture->Character3DView(); }
  Observable<E_EquipSlot, Ref<UserEquipModel>>& OnClickUserEquip() { return _equipsView->OnClickUserEquip(); }
  Observable<E_EquipSlot, Ref<DataEquip>>& OnClickDataEquip() { return _equipsView->OnClickDataEquip(); }
  /// The slot, and the player's pet in it or null.
  Observable<int32_t, Ref<UserPetModel>>& OnClickUserPet() { return _subjectPetClick; }
  Observable<int32_t>& OnClickUnlockPetSlot() { return _subjectUnlockPetClick; }

private:
  void ShowExp(const UserCharacterModel& hero);
  void ShowPetSlots();

  Subject<int32_t, Ref<UserPetModel>> _subjectPetClick;
  Subject<int32_t> _subjectUnlockPetClick;

  Handle<HeroPictureView> _picture;
  Handle<CharacterStatusView> _statusView;
  Handle<CharacterEquipsView> _equipsView;
  Handle<Text> _levelText, _expText;
  Handle<Slider> _expSlider;
  std::vector<Handle<CharacterPetViewItem>> _petViews;
  Maybe<Node> _appearanceSystem;
  FIELDS(_picture, _statusView, _equipsView, _levelText, _expSlider, _expText, _petViews, _appearanceSystem)
};

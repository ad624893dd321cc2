/*
 * Draws a hero sheet from one of two sources. The player's model fills it once and then keeps
 * level, experience and stats current through subscriptions, while plain data gives a still sheet
 * whose pets take no clicks. Both ways start the loads of picture, equipment and pets side by side
 * and return one task that ends when all of them have. Clicks on the player's pet slots are passed
 * on through two subjects, so the owner decides what they do.
 */
#include "ui/hero/CharacterView.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
/// The hero whose painting stands for the player's; null where that is its own.
Ref<DataCharacterHero> PaintedLookOf(const UserDataModel& user) {
  // Null comes back outside illustration mode, for uid 0, with the appearance system switched off,
  // or when no stored hero has that uid; the picture then paints the hero itself.
  if (!HeroPictureView::IsIllustMode() || user.AppearanceCharacterUid() == 0) return nullptr;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AppearanceSystem) != 1) return nullptr;
  auto look = App::Repository()->Character()->Get(user.AppearanceCharacterUid());
  return look ? DataCharacterHero::CreateHeroForIcon(look->HeroId) : nullptr;
}
}  // namespace

Task<> CharacterView::InitializeAsync(Ref<UserCharacterModel> characterModel, Ref<UserDataModel> user) {
  co_await UpdateByUserCharacterAsync(characterModel, user);
  UpdateLevelInfo(characterModel);

  // The three callbacks stay bound to the model given here. A later UpdateByUserCharacterAsync
  // with another model redraws the sheet but moves none of them.
  const Handle<UserCharacterModel> hero = characterModel.get();
  hero->OnUpdateExp().Subscribe(this, [this, hero](int32_t) { ShowExp(*hero); });
  hero->OnLevelUp().Subscribe(this, [this, hero](int32_t) { UpdateStatus(Ref(hero.get())); });
  hero->OnEquipChange().Subscribe(
      this, [this, hero](const Ref<UserEquipModel>&, const Ref<UserEquipModel>&) { UpdateStatus(Ref(hero.get())); });
  ShowPetSlots();
}

Task<> CharacterView::InitializeAsync(Ref<DataCharacterHero> characterHero) {
  if (_appearanceSystem) _appearanceSystem->SetActive(false);
  co_await UpdateDataCharacterAsync(characterHero);
  _expSlider->SetValue(0);
  UIExtension::Set(_levelText, characterHero->Level());
  // The slots already hold their data because the update above was awaited. A slot without a pet
  // is hidden here, while the player's sheet shows it empty.
  for (auto& view : _petViews) {
    UIExtension::SetActive(view, bool(view->Data()));
    view->OnlyShow();
  }
}

void CharacterView::ShowPetSlots() {
  const int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::PetSlotCount);
  for (int32_t slot = 0; auto& view : _petViews) {
    // With a count of 2, slots 0 and 1 are shown and the rest are hidden.
    UIExtension::SetActive(view, slot++ < count);
    // Slot and pet are read at the click, so a redraw with other pets needs no new subscription;
    // subscribing a second time would report a click twice.
    view->OnClick().Subscribe(this, [this, view] { _subjectPetClick.Send(view->Slot(), view->UserData()); });
    view->OnClickUnlock().Subscribe(this, [this, view] { _subjectUnlockPetClick.Send(view->Slot()); });
  }
}

// Everything is filled before the first wait, so that an earlier redraw never ends on top of a later one.
Task<> CharacterView::UpdateByUserCharacterAsync(Ref<UserCharacterModel> data, Ref<UserDataModel> user) {
  auto look = PaintedLookOf(*user);
  if (_appearanceSystem) {
    _appearanceSystem->SetActive(look &&
                                 GlobalConfigMaster::GetInt(E_GlobalConfig::ShowCharacterViewAppearanceText) == 1);
  }
  std::vector<Task<>> loads{_picture->ShowAsync(data->DataCharacter(), look),
                            _equipsView->InitializeAsync(data->Equips())};
  _statusView->Initialize(data->DataCharacter());
  for (int32_t slot = 0; auto& view : _petViews) {
    Ref<UserPetModel> pet = slot < data->Pets().Count() ? data->Pets()[slot] : nullptr;
    // Slot 0 is open even at an unlock count of 0. At a count of 1, slots 0 and 1 are open and
    // slot 2 is locked, since 1 < 2.
    loads.push_back(view->InitializeAsync(slot, pet, user->PetUnlockCount() < slot, false));
    ++slot;
  }
  return WhenAll(std::move(loads));
}

Task<> CharacterView::UpdateDataCharacterAsync(Ref<DataCharacterHero> data) {
  std::vector<Task<>> loads{_picture->ShowAsync(data), _equipsView->InitializeAsync(data->Equips())};
  _statusView->Initialize(data);
  for (int32_t slot = 0; auto& view : _petViews) {
    loads.push_back(view->InitializeAsync(slot, slot < data->Pets().Count() ? data->Pets()[slot] : nullptr));
    ++slot;
  }
  return WhenAll(std::move(loads));
}

void CharacterView::UpdateLevelInfo(const Ref<UserCharacterModel>& characterModel) {
  UIExtension::Set(_levelText, characterModel->Level());
  // At the maximum level a full bar and a word replace the numbers that ShowExp would take from
  // GetLevelInfo.
  if (!characterModel->IsMaxLevel()) return ShowExp(*characterModel);
  _expSlider->SetValue(1);
  UIExtension::Set(_expText, "Max");
}

void CharacterView::ShowExp(const UserCharacterModel& hero) {
  auto [level, progress, exp, span] = hero.GetLevelInfo();
  _expSlider->SetValue(progress);
  UIExtension::Set(_expText, Format("{0}/{1}", exp, span));
}

void CharacterView::UpdateStatus(const Ref<UserCharacterModel>& characterModel) {
  _statusView->Initialize(characterModel->DataCharacter());
  UpdateLevelInfo(characterModel);
}

// The figure shows no weapon, so the slot makes no difference.
Task<> CharacterView::RefreshEquips(Ref<UserCharacterModel> characterModel, E_EquipSlot) {
  return _equipsView->InitializeAsync(characterModel->Equips());
}

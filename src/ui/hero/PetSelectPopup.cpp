/*
 * Lets the player put a pet into one slot of the current hero, take it out again or raise its
 * level. ShowAsync builds the list, focuses one item and wires the buttons; from then on
 * `_currentFocusView` holds the pet to change to or upgrade, and `_currentSlot` the slot to fill
 * or empty. Changing and removing store the hero and set `_changed`, which ends the popup with
 * true. An upgrade stores the pet, redraws and leaves the popup open.
 */
#include "ui/hero/PetSelectPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/icons/UICharacter3DView.h"

Task<> PetSelectPopupViewItem::InitializeAsync(Ref<UserPetModel> pet, bool isEquiped) {
  _model = pet;
  Focus(false);
  _locked->SetActive(pet->Level() == 0);
  if (_equiped) _equiped->SetActive(isEquiped);
  CheckLevelUp();
  return _iconView->InitializeAsync(pet);
}

void PetSelectPopupViewItem::UpdateView() {
  _locked->SetActive(_model->Level() == 0);
  _iconView->UpdateView(_model);
  CheckLevelUp();
}

void PetSelectPopupViewItem::CheckLevelUp() {
  // The shine marks a pet still at level 0 that can already be raised, which is how it gets
  // unlocked.
  _model->CanLevelUp() && _model->Level() == 0 ? _shiny->PlayShine(0.8f, 0.6f) : _shiny->StopShine();
}

Task<bool> PetSelectPopup::ShowAsync(int32_t slot) {
  _currentSlot = slot;

  auto pets = New<UserPetUseCase>()->GetAll();
  auto items = _caches.Resize(_template, pets.size());
  for (size_t i = 0; i < items.size(); ++i) {
    const Ref<UserPetModel> pet = pets[i];
    co_await items[i]->InitializeAsync(pet, PlaySession::CurrentHero()->PetIds().Contains(pet->Id()));
    items[i]->OnClick().Subscribe(this, [this, item = items[i]] { SelectView(item); });
    // The first pet is taken provisionally, so that an empty slot still leads to a focus. If the
    // slot holds the pet at index 4, the focus moves from 0 to 4.
    if (i != 0 && pet->Id() != PetInSlot()) continue;
    _currentFocusView = items[i];
    UIExtension::MoveToCenterByIndex(*_list, int32_t(i), int32_t(items.size()));
  }
  // SelectView draws into this figure, so it has to exist before the first selection.
  _view3d = co_await UIExtension::Create3dViewAsync(_characterImage, _currentFocusView->Model()->Data());
  SelectView(_currentFocusView);

  _disposeChange = ButtonClickEventHelper::OnClickEvent(_btn_change).Subscribe(this, [this] { return ChangeAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btn_upgrade).Subscribe(this, [this] { Upgrade(); });
  ButtonClickEventHelper::OnClickEvent(_btn_unEquip).Subscribe(this, [this] { UnEquip(); });
  ButtonClickEventHelper::OnClickEvent(_btn_tip).Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::PetSelectPopupDescLong); });
  // Result 1 is what ShowAsync turns into true, so closing the popup after a mere upgrade gives
  // false.
  AddCloseTask(_changed.Wait(), 1);
  co_return co_await ShowUntilChosen(this, _btn_close) == 1;
}

int32_t PetSelectPopup::PetInSlot() const { return PlaySession::CurrentHero()->PetIds()[_currentSlot]; }

void PetSelectPopup::SelectView(const Handle<PetSelectPopupViewItem>& item) {
  for (auto& other : _caches.Shown()) other->Focus(other == item);
  _currentFocusView = item;
  const UserPetModel& pet = *item->Model();
  UIExtension::Set(_title, pet.Name());
  _abilityView->InitializeAsync(pet.Data()->CharacterLevelAbilities()).Forget();
  _view3d->InitializeAsync(pet.Data(), _characterImage).Forget();
  UpdateView(pet);
}

void PetSelectPopup::UpdateView(const UserPetModel& pet) {
  UIExtension::Set(_mainAttackType, pet.Data()->MainAttackType());
  UIExtension::Set(_mainAttack, pet.Data()->AttackRateForDisplay());
  UIExtension::Set(_currentPetDesc, pet.Data()->Desc());

  _currentLevelRoot->SetActive(pet.Level() > 0);
  UIExtension::Set(_currentLevel, Format("Lv.{0}", pet.Level()));
  PetIconView::ShowCards(pet, _currentPetCount, _currentPetlevelSlider);

  UIExtension::SetActive(_btn_upgrade, pet.CanLevelUp());
  UIExtension::Set(_whyNoUpgrade, Localize::Get(pet.IsMaxLevel() ? "EQUIP_CANT_UPGRADE_BY_MAXLEVEL" : "PetNeedsCards"));
  // Removing and changing exclude each other. A level 0 pet outside the slot gets neither button,
  // while one carried in another slot can still be changed into this one.
  UIExtension::SetActive(_btn_unEquip, pet.Id() == PetInSlot());
  UIExtension::SetActive(_btn_change, pet.Id() != PetInSlot() && pet.Level() > 0);
}

Task<> PetSelectPopup::ChangeAsync() {
  const Ref<UserPetModel> pet = _currentFocusView->Model();
  if (pet->Level() == 0) co_return co_await PopupExtension::ShowOk(App::Popup(), "Invalid");
  // Dropped before the wait, so a second press cannot start another change while the figure loads.
  _disposeChange = {};
  co_await ChangePetAsync(pet);
  _changed.Set();
}

Task<> PetSelectPopup::ChangePetAsync(Ref<UserPetModel> pet) {
  auto hero = PlaySession::CurrentHero();
  // This and the old id are read before ChangePet, which rewrites the slot. A pet that was already
  // carried gets no second figure on the field.
  const bool isAlongAlready = hero->PetIds().Contains(pet->Id());
  const int32_t oldId = PetInSlot();
  hero->ChangePet(pet, _currentSlot);
  New<UserCharacterUseCase>()->Update(hero);
  IBattleProgress::Current().SaveInPassing().Forget();
  if (isAlongAlready || !BattleManager::IsExist()) co_return;

  auto players = BattleManager::Instance()->PlayerManager();
  // An id of 0 means that the slot was empty and there is no figure to remove.
  if (oldId > 0) players->RemovePet(oldId);
  auto master = players->ControlHero();
  auto figure = co_await players->CreatePetAsync(pet->Data(), master->GetNode().Position());
  figure->SetMaster(master, 0);
  figure->StartAI().Forget();
}

void PetSelectPopup::Upgrade() {
  const Ref<UserPetModel> pet = _currentFocusView->Model();
  auto pets = New<UserPetUseCase>();
  // The popup's copy may lag behind the stored one: with 12 cards stored and 9 here, 3 are added,
  // so storing the pet below does not lose them.
  if (auto stored = pets->GetModel(pet->Id())) pet->Add(stored->CardCount() - pet->CardCount());  // found meanwhile
  if (!pet->CanLevelUp()) return;

  pet->LevelUp();
  pets->Update(pet);
  auto hero = PlaySession::CurrentHero();
  // The hero's own entry for this pet has to follow the new level too; the null test passes over
  // empty slots.
  if (auto carried = hero->Pets().Find([&](auto& other) { return other && other->Id() == pet->Id(); })) {
    carried->Update(pet);
    hero->UpdatePet();
  }
  _currentFocusView->UpdateView();
  hero->UpdateAllCharacterAbility(New<UserCharacterUseCase>()->GetAllCharacterAbilities());
  PlaySession::NoteAction("Pet Ugrade");
  IBattleProgress::Current().SaveInPassing().Forget();
  // The redraw also renews the buttons: a pet just raised from level 0 can now be changed into the
  // slot.
  SelectView(_currentFocusView);
}

void PetSelectPopup::UnEquip() {
  if (PetInSlot() == 0) return;
  // Comes before UnEquipPet, since PetInSlot() must still give the id of the figure to take away.
  if (auto& battle = BattleManager::Instance()) battle->PlayerManager()->RemovePet(PetInSlot());
  auto hero = PlaySession::CurrentHero();
  hero->UnEquipPet(_currentSlot);
  New<UserCharacterUseCase>()->Update(hero);
  IBattleProgress::Current().SaveInPassing().Forget();
  _changed.Set();
}

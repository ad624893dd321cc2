/*
 * Fills one pet slot from the player's own pet or from plain data. Both ways first go through
 * Initialze, which stores the slot number and wipes what the previous pet left, so a null pet
 * simply leaves the slot empty.
 */
#include "ui/hero/CharacterPetViewItem.h"

#include "base/screen/UIExtension.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "ui/kit/price/MarkPrice.h"

int32_t CharacterPetViewItem::UnlockPrice() { return GlobalConfigMaster::GetInt(E_GlobalConfig::PetSlotUnlockGem); }

Task<> CharacterPetViewItem::InitializeAsync(int32_t slot, Ref<UserPetModel> model, bool islock, bool isNew) {
  Initialze(slot, islock);
  if (!model) co_return;
  New(isNew);
  _userData = model;
  // Takes the place of the subscription that SetEmpty dropped, so a reused slot redraws for its
  // present pet and no longer for an earlier one.
  _dispose = model->OnLevelUp().Subscribe(this, [this] { _iconView->UpdateView(_userData); });
  co_await _iconView->InitializeAsync(model->Data());
}

Task<> CharacterPetViewItem::InitializeAsync(int32_t slot, Ref<DataCharacterPet> equip) {
  Initialze(slot, false);
  _data = equip;
  if (equip) co_await _iconView->InitializeAsync(equip);
}

void CharacterPetViewItem::Initialze(int32_t slot, bool islock) {
  _slot = slot;
  SetEmpty(islock);
}

void CharacterPetViewItem::SetEmpty(bool islock) {
  _dispose = {};
  New(false);
  _unlockRoot->SetActive(islock);
  UIExtension::Set(_needUnlockGem, UnlockPrice());
  if (islock) MarkPrice(*_needUnlockGem, Const::ITEM_ID_GEM, UnlockPrice());
  _iconView->SetEmpty();
  _userData = nullptr;
  _data = nullptr;
}

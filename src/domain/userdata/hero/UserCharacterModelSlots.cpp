/*
 * Fills and empties the slots for equipment, runes and pets, and tells DataCharacter what was put
 * on and taken off, so that the stats follow the slots. The slot is changed first and its former
 * content kept for that report. A rune or pet that only moves to another slot isn't reported, as
 * the set worn stays the same. ResetForPreset replaces the lists without a report.
 */
#include "domain/userdata/hero/UserCharacterModel.h"

#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"

namespace {

Ref<DataEquip> PieceInSlot(const Ref<UserEquipModel>& slot) { return slot ? slot->DataEquip() : nullptr; }

/// -1 where no filled slot fulfils the condition.
template <class Model, class Condition>
int32_t FindSlot(const List<Ref<Model>>& slots, Condition condition) {
  for (int32_t slot = 0; slot < slots.Count(); ++slot) {
    if (slots[slot] && condition(*slots[slot], slot)) return slot;
  }
  return -1;
}

}  // namespace

bool UserCharacterModel::SetEquip(E_EquipSlot slot, Ref<UserEquipModel> newEquip) {
  // newEquip is dereferenced at once, so null can't be used to empty a slot. A piece of the wrong
  // type leaves slot and stats untouched.
  if (newEquip->DataEquip()->EquipType() != ConstExtension::ConvertEquipType(slot)) return false;

  Ref<UserEquipModel> removed = std::exchange(_equips[size_t(slot)], newEquip);
  _dataCharacter->ChangeEquip(newEquip->DataEquip(), PieceInSlot(removed));
  // Done before the listeners are told, so that they find the upgrades already applied.
  UpdateUpgradesFromStores();
  _subjectEquipChanged.Send(removed, newEquip);
  return true;
}

bool UserCharacterModel::IsSlotEmpty(E_EquipType type) const {
  // Goes by the type of the pieces worn, not by the index of a slot.
  return !_equips.Find([&](auto& equip) { return equip && equip->DataEquip()->EquipType() == type; });
}

int32_t UserCharacterModel::GetEquipLevelAvg() const {
  int32_t levels = 0, count = 0;
  for (auto& equip : _equips) {
    if (!equip || equip->DataEquip()->MaxLevel() <= 1) continue;
    levels += equip->TotalLevel();
    ++count;
  }
  // Without a piece that counts the answer is 0, which avoids a division by zero. Levels 10, 11
  // and 11 give 32 / 3, about 10.7, and so 11.
  return count == 0 ? 0 : RoundEven(float(levels) / float(count));
}

int32_t UserCharacterModel::RuneSlotCount() { return GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneSlotCount); }

void UserCharacterModel::ChangeRune(int32_t slot, Ref<UserEquipModel> rune) {
  if (!rune) return;
  // Has to be looked up before the slot is overwritten, or the rune would be found in its new
  // place. With A, B and an empty slot, moving A to slot 2 finds from = 0 and ends as empty, B, A.
  int32_t from = FindSlot(_runes, [&](auto& worn, int32_t) { return worn.Uid() == rune->Uid(); });
  Ref<UserEquipModel> removed = std::exchange(_runes[slot], rune);
  if (from >= 0 && from != slot) {
    _runes[from] = removed;
  } else {
    _dataCharacter->ChangeRune(rune->DataEquip(), PieceInSlot(removed));
  }
}

void UserCharacterModel::UnEquipRune(int32_t slot) {
  if (auto removed = std::exchange(_runes[slot], nullptr)) _dataCharacter->UnEquipRune(removed->DataEquip());
}

void UserCharacterModel::UpdateRune(const Ref<UserEquipModel>& rune) { _dataCharacter->UpdateRune(rune->DataEquip()); }

bool UserCharacterModel::IsExistRuneByGroupId(int32_t groupId, int32_t excludeSlot) const {
  return FindSlot(_runes, [&](auto& worn, int32_t slot) {
           return slot != excludeSlot && worn.GroupIdForRune() == groupId;
         }) >= 0;
}

List<int32_t> UserCharacterModel::PetIds() const {
  // Keeps the positions: an empty slot gives 0 instead of being left out.
  return _pets.Select([](auto& pet) { return pet ? pet->Id() : 0; });
}

void UserCharacterModel::ChangePet(Ref<UserPetModel> pet, int32_t slot) {
  if (!pet) return;
  int32_t from = FindSlot(_pets, [&](auto& carried, int32_t) { return carried.Id() == pet->Id(); });
  if (from >= 0 && from != slot) {
    // The carried model moves, not the one given: its data is what the hero's stats rest on.
    std::swap(_pets[from], _pets[slot]);
    return;
  }
  Ref<UserPetModel> removed = std::exchange(_pets[slot], pet);
  _dataCharacter->ChangePet(removed ? removed->Data() : nullptr, pet->Data());
}

void UserCharacterModel::UnEquipPet(int32_t slot) {
  if (auto removed = std::exchange(_pets[slot], nullptr)) _dataCharacter->ChangePet(removed->Data(), nullptr);
}

void UserCharacterModel::UpdatePet() { _dataCharacter->UpdatePet(); }

void UserCharacterModel::ResetForPreset(EquipSlots equips, PetSlots pets, EquipSlots runes) {
  _equips = std::move(equips);
  _pets = std::move(pets);
  // Filled up with nulls below, because GetEquipRune and ChangeRune index the list without a check
  // of its length.
  _runes = std::move(runes);
  while (_runes.Count() < RuneSlotCount()) _runes.Add(nullptr);
}

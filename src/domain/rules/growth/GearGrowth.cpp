/*
 * Looks for the first slot, in slot order, where the hero's gear can improve now, either by a
 * level that the coins pay for or by another piece from the bag. Both searches only read and
 * return an empty optional where nothing is found.
 */
#include "domain/rules/growth/GearGrowth.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/GearTrial.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"

int32_t GearGrowth::PriceOfLevel(const UserEquipModel& piece) {
  return App::LevelTable()->GetEquip(piece.DataEquip()->EquipType())->GetLevel(piece.Level());
}

std::optional<int32_t> GearGrowth::SlotToUpgrade(const UserCharacterModel& hero, int64_t coins) {
  const auto& equips = hero.Equips();
  for (int32_t slot = 0; slot < equips.Count(); ++slot) {
    const auto& worn = equips[slot];
    // Empty slots, accessories and pieces at their highest level are passed over before a price is
    // looked up.
    if (worn && !worn->DataEquip()->IsAcc() && !worn->IsMaxLevel() && PriceOfLevel(*worn) <= coins) return slot;
  }
  return {};
}

std::optional<int32_t> GearGrowth::SlotToChange(const UserCharacterModel& hero) {
  std::optional<int32_t> first;
  const GearTrial trial;
  for (auto& piece : New<UserEquipUseCase>()->GetAll()) {
    const E_EquipSlot slot = DataEquipExtension::ConvertEquipSlot(piece->DataEquip()->EquipType());
    // The bag isn't sorted by slot, so the search goes on after a find, but only for lower slots.
    // With slot 3 found, pieces for 3 and 4 are skipped and one for 1 is still tried.
    if (first && *first <= int32_t(slot)) continue;
    // What the player has levelled may be stronger than a piece of a better grade that was left behind.
    const auto worn = hero.GetEquip(slot);
    // An empty slot takes any piece. Otherwise the grade is compared first, which spares most
    // trials and rules out the worn piece itself.
    if (!worn || (piece->DataEquip()->Grade() > worn->DataEquip()->Grade() && trial.IsGain(piece->DataEquip())))
      first = int32_t(slot);
  }
  return first;
}

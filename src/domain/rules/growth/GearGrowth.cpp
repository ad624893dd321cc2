#include "domain/rules/growth/GearGrowth.h"

#include <algorithm>

#include "base/App.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"

namespace {
/// What the player has levelled may be stronger than a piece of a better grade that was left behind.
bool IsBetter(const Ref<DataEquip>& piece, const Ref<DataEquip>& worn) {
  if (piece->Grade() <= worn->Grade()) return false;
  const auto stat = CharacterStatusEntityExtension::GetMainEntity(piece),
             wornStat = CharacterStatusEntityExtension::GetMainEntity(worn);
  return stat && (!wornStat || stat->ValueLong() > wornStat->ValueLong());
}
}  // namespace

int32_t GearGrowth::PriceOfLevel(const UserEquipModel& piece) {
  return App::LevelTable()->GetEquip(piece.DataEquip()->EquipType())->GetLevel(piece.Level());
}

std::optional<int32_t> GearGrowth::SlotToUpgrade(const UserCharacterModel& hero, int64_t coins) {
  const auto& equips = hero.Equips();
  for (int32_t slot = 0; slot < equips.Count(); ++slot) {
    const auto& worn = equips[slot];
    if (worn && !worn->DataEquip()->IsAcc() && !worn->IsMaxLevel() && PriceOfLevel(*worn) <= coins) return slot;
  }
  return {};
}

std::optional<int32_t> GearGrowth::SlotToChange(const UserCharacterModel& hero) {
  std::optional<int32_t> first;
  for (auto& piece : New<UserEquipUseCase>()->GetAll()) {
    const E_EquipSlot slot = DataEquipExtension::ConvertEquipSlot(piece->DataEquip()->EquipType());
    const auto worn = hero.GetEquip(slot);
    if (!worn || IsBetter(piece->DataEquip(), worn->DataEquip()))
      first = std::min(int32_t(slot), first.value_or(INT32_MAX));
  }
  return first;
}

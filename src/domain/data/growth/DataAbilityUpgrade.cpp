/*
 * Tracks an ability, its level and the price of its next step, while subclasses supply the price
 * of a single level.
 */
#include "domain/data/growth/DataAbilityUpgrade.h"

#include "base/util/IconLoader.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "master/ability/EquipSkillMaster.h"

const Ref<IconLoader>& DataAbilityUpgrade::IconLoader() const {
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

std::string DataAbilityUpgrade::Name() const { return _ability ? _ability->Desc() : ""; }

Ref<DataCharacterAbility> DataAbilityUpgrade::AbilityNextLevel() const {
  return _ability ? AbilityAt(_level + _addLevelForNext) : nullptr;
}

int64_t DataAbilityUpgrade::PriceOfStep(int32_t levels) const {
  int64_t price = 0;
  // From level 5, a step of 3 adds the prices of levels 6, 7 and 8.
  for (int32_t step = 1; step <= levels; ++step) price += PriceOfLevel(_level + step);
  return price;
}

void DataAbilityUpgrade::UpdateLevel(int32_t level, int32_t addLevel) {
  // Comes before `_level` changes. At level 8 of 10, a step of 5 becomes 2.
  _addLevelForNext = std::min(addLevel, MaxLevel() - _level);
  _price = PriceOfStep(_addLevelForNext);

  // Without a row the old level and ability stay.
  if (auto ability = AbilityAt(level)) {
    _ability = ability;
    _level = level;
  }
}

int32_t DataAbilityUpgrade::CutPrice(int32_t price, int32_t floor) {
  // With a floor of 100, 1234 becomes 1200, but 50 stays 50. Floor 0 would divide by zero.
  int32_t cut = floor == 0 ? 0 : price / floor * floor;
  return cut < 1 ? price : cut;
}

Ref<DataCharacterAbility> DataAbilityUpgrade::AbilityAt(int32_t level) const {
  auto row = EquipSkillMaster::Get(_equipSkill);
  return row ? New<DataCharacterAbility>(row, 0, level, 0, 0, 1) : nullptr;
}

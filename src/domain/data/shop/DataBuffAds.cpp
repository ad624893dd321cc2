/*
 * Combines an advert buff's row with the ability and the experience that belong to a level. The
 * name is set once, while UpdateLevel replaces whatever depends on the level.
 */
#include "domain/data/shop/DataBuffAds.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/shop/BuffAdsMaster.h"
#include "master/text/Localize.h"

DataBuffAds::DataBuffAds(int32_t key, int32_t level) : _master(BuffAdsMaster::Get(key)), _key(key) {
  if (!_master) return;
  _name = Localize::Get(Format("BuffAds_{0}", key));
  UpdateLevel(level);
}

// Needs a row, which the constructor checks before calling. The level is not compared with
// MaxLevel here.
void DataBuffAds::UpdateLevel(int32_t level) {
  constexpr int32_t inTens = 1;
  _needExp = New<DataUnionLevelTable>(_master->LevelTable, inTens)->GetLevel(level);
  auto skill = EquipSkillMaster::Get(_master->EquipSkill);
  // A new object for each level: whoever kept the earlier ability still holds the earlier level.
  // If the row names no known skill, Desc becomes empty.
  _ability = skill ? New<DataCharacterAbility>(skill, 0, level, 0, 0, 1) : nullptr;
}

std::string DataBuffAds::Desc() const { return _ability ? _ability->DescResultForMainSkill() : ""; }

std::string DataBuffAds::Icon() const { return _master ? _master->Icon : ""; }

int32_t DataBuffAds::MaxLevel() const { return _master ? _master->MaxLevel : 0; }

/*
 * Reads account bonuses from their table and prepares the text for each. Initialize does the work
 * for both constructors and branches on the type, which decides whether the row's value is an
 * amount or the key of an ability. A group makes one bonus for each of its rows.
 */
#include "domain/data/shop/DataAccountSkill.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "master/define/GrowthEnums.h"
#include "master/growth/AccountSkillMaster.h"
#include "master/text/Localize.h"

DataAccountSkill::DataAccountSkill(Ref<AccountSkillMaster> master) : _master(std::move(master)), _id(_master->id) {
  Initialize();
}

DataAccountSkill::DataAccountSkill(int32_t id) : _master(AccountSkillMaster::Get(id)), _id(id) {
  // An unknown id is kept, but type, value and text stay at their defaults.
  if (_master) Initialize();
}

void DataAccountSkill::Initialize() {
  _skillType = ParseEnum<E_AccountSkill>(_master->SkillType);
  _skillValue = _master->SkillValue;
  if (_skillType == E_AccountSkill::EquipSkill) {
    _ability = DataCharacterAbility::Create(_skillValue);
    if (_ability) _desc = _ability->DescResult();
  } else {
    // The text shows the scaled amount, while SkillValue keeps the raw one: 25 with a factor of
    // 0.1 reads as 2.5.
    _desc = Localize::WithArgs(Localize::Get("AccountSkill_" + _master->SkillType),
                               _master->DescPointMultiply * float(_skillValue), _master->Param1);
  }
}

DataAccountSkillGroup::DataAccountSkillGroup(int32_t id) {
  for (auto& row : AccountSkillMaster::By<&AccountSkillMaster::GroupId>(id)) _skills.Add(New<DataAccountSkill>(row));
}

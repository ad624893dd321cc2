/*
 * Turns the rows of one group into a ladder of levels and answers what a level has reached, what
 * comes next and whether the player can take that step. The constructor sorts the rows once, and
 * the lookups rely on that order. The researched level is not kept here: it comes in as an
 * argument or is read from the user model.
 */
#include "domain/data/ability/DataLabAbilityGroup.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataLabAbility.h"
#include "domain/data/shop/DataPay.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/text/Localize.h"

DataLabAbilityGroup::DataLabAbilityGroup(int32_t groupid)
    : _groupId(groupid), _masters(LabAbilityMaster::By<&LabAbilityMaster::GroupId>(groupid).Copy()) {
  // Sorts the group's own copy, so the table's order stays as it was. The loop below then gives
  // both lists the same order, index by index.
  _masters.SortBy([](const Ref<LabAbilityMaster>& row) { return row->Level; });
  for (const auto& row : _masters) _levels.Add(New<DataLabAbility>(row));
}

std::string DataLabAbilityGroup::Name() const { return Localize::Get("LabGroupName_" + std::to_string(_groupId)); }
std::string DataLabAbilityGroup::Tip() const { return Localize::Get("LabGroupTip_" + std::to_string(_groupId)); }
std::string DataLabAbilityGroup::Desc() const { return Localize::Get("LabGroupDesc_" + std::to_string(_groupId)); }

Ref<DataItem> DataLabAbilityGroup::NeedItem() const {
  // A group id without rows leaves the list empty, and First() would have nothing to return.
  if (_levels.empty()) return nullptr;
  const auto& items = _levels.First()->Pay()->PayItems();
  return items.empty() ? nullptr : items.First();
}

AbilityList DataLabAbilityGroup::GetAbilities(int32_t level) const {
  AbilityList abilities;
  for (int32_t id : SkillIdsUpTo(level, "Character")) abilities.Add(DataCharacterAbility::Create(id));
  return abilities;
}

List<int32_t> DataLabAbilityGroup::GetUnlockRandomAbilities(int32_t level) const {
  return SkillIdsUpTo(level, "UnlockAbility");
}

List<int32_t> DataLabAbilityGroup::GetUnlockSpecialAbilities(int32_t level) const {
  return SkillIdsUpTo(level, "UnlockSpecialAbility");
}

// Compares the column's text as it stands, so a row counts only on an exact match. With matching
// rows at levels 1, 2 and 5, level 3 collects the first two; ids come by ascending level and
// repeats are kept.
List<int32_t> DataLabAbilityGroup::SkillIdsUpTo(int32_t level, std::string_view applyType) const {
  ::List<int32_t> ids;
  for (const auto& row : _masters) {
    if (row->Level <= level && row->AppyType == applyType) ids.Add(row->EquipSkillId);
  }
  return ids;
}

Ref<DataLabAbility> DataLabAbilityGroup::GetNextLabAbility(int32_t level) const {
  // The first match is the nearest step only because the list ascends: with levels 1, 2 and 5,
  // level 2 leads to 5.
  return _levels.Find([level](const Ref<DataLabAbility>& step) { return step->Master()->Level > level; });
}

bool DataLabAbilityGroup::CanUpgrade(const Ref<UserDataModel>& userDataModel) const {
  auto next = GetNextLabAbility(userDataModel->GetLabAbilityLevel(_groupId));
  // NeedLevel is measured against the player's level, not the research level.
  if (!next || userDataModel->Level() < next->Master()->NeedLevel) return false;
  return New<PayUseCase>(userDataModel, false)->CheckHasCount(next->Pay());
}

/*
 * Measures how far a hero's picks of random abilities have filled their groups and slots.
 * PickGroupsOf folds the picks into one entry per group, and the functions below compare the
 * number of picks with the highest level, or the number of groups with the slot count.
 */
#include "domain/data/ability/ProjectUtilAbilities.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/core/Map.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr int32_t randomSlotKinds = 3;

struct PickGroup {
  Ref<EquipSkillMaster> First;  // null where the tables lack it
  // Stands for the level reached, as each further pick of the group adds one.
  int32_t Picks = 0;

  // A MaxLevel of 0 means no upper end. Such a group is never listed as maxed and never holds back
  // IsRandomAbilityMaxLevelAll.
  bool HasHighestLevel() const { return First && First->MaxLevel != 0; }
};

Map<int32_t, PickGroup> PickGroupsOf(const List<Ref<DataCharacterAbility>>& abilities) {
  Map<int32_t, PickGroup> groups;
  for (auto& ability : abilities) {
    PickGroup& group = groups.Ensure(ability->ConvertRandomAbilityIdGroup());
    // Only the pick that finds the count at 0 sets the row, so its id and MaxLevel speak for the
    // whole group; later picks just raise the count.
    if (group.Picks++ == 0) group.First = EquipSkillMaster::Get(ability->EquipSkillId());
  }
  return groups;
}
}  // namespace

List<int32_t> ProjectUtil::GetRandomAbilityMaxLevel(const List<Ref<DataCharacterAbility>>& abilities) {
  List<int32_t> ids;
  for (auto& [_, group] : PickGroupsOf(abilities)) {
    if (group.HasHighestLevel() && group.Picks >= group.First->MaxLevel) ids.Add(group.First->id);
  }
  return ids;
}

// With no picks there is no group to fail the test, so the answer is true.
bool ProjectUtil::IsRandomAbilityMaxLevelAll(const List<Ref<DataCharacterAbility>>& abilities) {
  for (auto& [_, group] : PickGroupsOf(abilities)) {
    if (group.HasHighestLevel() && group.Picks < group.First->MaxLevel) return false;
  }
  return true;
}

List<int32_t> ProjectUtil::GetRandomAbilityMaxTypes(const Ref<DataCharacterHero>&,
                                                    const List<Ref<DataCharacterAbility>>& abilities) {
  const int32_t slots = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilitySlotCount);
  List<int32_t> fullKinds;
  for (int32_t kind = 1; kind <= randomSlotKinds; ++kind) {
    auto ofKind = abilities.Where([&](auto& ability) {
      // A pick without a row belongs to no kind and takes no slot here.
      auto row = EquipSkillMaster::Get(ability->EquipSkillId());
      return row && row->RandomAbilityType == kind;
    });
    // Counts groups, not picks: five picks spread over two groups fill two slots. Each kind has
    // the same number of slots.
    if (PickGroupsOf(ofKind).Count() >= slots) fullKinds.Add(kind);
  }
  return fullKinds;
}

bool ProjectUtil::IsRandomAbilitySlotFull(const Ref<DataCharacterHero>& dataCharacter,
                                          const List<Ref<DataCharacterAbility>>& abilities) {
  // Each kind is listed at most once, so an equal count means that all are full.
  return GetRandomAbilityMaxTypes(dataCharacter, abilities).Count() == randomSlotKinds;
}

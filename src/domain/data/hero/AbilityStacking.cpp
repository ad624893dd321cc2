/*
 * Reduces picks to the abilities in force: `Stack` handles each id once, merging a family into one
 * new ability and passing on other picks as they are.
 */
#include "domain/data/hero/AbilityStacking.h"

#include <algorithm>

int32_t AbilityStacking::CountSame(const AbilityList& picks, const DataCharacterAbility& pick) {
  int32_t count = 0;
  for (const auto& other : picks) count += other->EquipSkillId() == pick.EquipSkillId();
  return count;
}

Ref<DataCharacterAbility> AbilityStacking::AfterPicks(const DataCharacterAbility& pick, int32_t count) {
  // Goes down until a row exists: five picks of 300, in tables that end at 302, try 304, 303 and
  // then 302. The upper bound keeps the id out of the next family.
  for (int32_t level = std::min(count, DataCharacterAbility::FamilySize); level > 0; --level) {
    auto ability = DataCharacterAbility::Create(pick.EquipSkillId() + level - 1, pick.UserValue());
    if (!ability) continue;
    ability->SetRandomAbility(true);
    return ability;
  }
  return nullptr;
}

AbilityList AbilityStacking::Stack(const AbilityList& picks) {
  AbilityList inForce;
  std::vector<int32_t> done;
  for (const auto& first : picks) {
    int32_t id = first->EquipSkillId();
    if (std::ranges::find(done, id) != done.end()) continue;
    done.push_back(id);

    if (Stacks(*first)) {
      if (auto stacked = AfterPicks(*first, CountSame(picks, *first))) inForce.Add(stacked);
      continue;
    }
    for (const auto& pick : picks) {
      if (pick->EquipSkillId() != id) continue;
      // Marks the caller's own object, not a copy.
      pick->SetRandomAbility(true);
      inForce.Add(pick);
    }
  }
  return inForce;
}

/*
 * Fills a row of slots with the support abilities that a hero holds. The hero's abilities are
 * gathered into one group for each ability, and Init makes a cell for each slot, with a group or
 * empty. Taps on filled cells go out through one subject, which outlasts the cells of each
 * filling.
 */
#include "ui/ability/RandomAbilityInventoryView.h"

#include "domain/data/hero/AbilityStacking.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

Task<> RandomAbilityInventoryView::InitiailzeAsync(Ref<UserCharacterModel> characterModel, bool showLevel) {
  return InitiailzeAsync(characterModel->DataCharacter(), showLevel);
}

Task<> RandomAbilityInventoryView::InitiailzeAsync(Ref<DataCharacterHero> data, bool showLevel) {
  // Old cells go here and not in Init, which only adds to the list.
  for (auto& cell : std::exchange(_cacheObs, {})) cell->GetNode().Destroy();

  Map<int32_t, Group> byKey;
  for (auto& ability : data->SelectRandomAbilities()) {
    if (E_RandomAbilitySlot(ability->Master()->RandomAbilityType) != E_RandomAbilitySlot::Support) continue;
    // The levels of one ability share this key, so an ability picked three times fills one slot
    // with a group of 3.
    byKey.Ensure(ability->ConvertRandomAbilityIdGroup()).Add(ability);
  }
  List<Group> groups;
  for (auto& [_, group] : byKey) groups.Add(group);
  const int32_t slots = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilitySlotCount);
  return Init(E_RandomAbilitySlot::Support, _supportTemplate, slots, _supportRoot, groups, showLevel);
}

Task<> RandomAbilityInventoryView::Init(E_RandomAbilitySlot randType, Handle<RandomAbilityView> model, int32_t count,
                                        Handle<Node> root, List<Group> groups, bool showLevel) {
  model->GetNode().SetActive(false);
  std::vector<Task<>> icons;
  for (int32_t slot = 0; slot < count; ++slot) {
    auto cell = model->GetNode().CopyTo(*root)->Get<RandomAbilityView>();
    _cacheObs.push_back(cell);
    cell->OnClick().Subscribe(this, [this, cell] {
      // An empty cell has no data, so a tap on it tells nothing.
      if (cell->Data()) _subjectClick.Send(cell->Data(), cell->Level());
    });
    // With 5 slots and 3 groups, slots 0 to 2 are filled, and 3 and 4 stay empty.
    if (slot >= groups.Count()) {
      icons.push_back(cell->InitializeAsync(randType));
      continue;
    }
    const Group& group = groups[slot];
    // The group's size is the number of picks, from which the ability that now counts is worked
    // out.
    auto inForce = AbilityStacking::AfterPicks(*group.First(), group.Count());
    icons.push_back(cell->InitializeAsync(inForce, group.Count(), showLevel));
  }
  // The cells fill side by side, and the task ends when the last one is done.
  return WhenAll(std::move(icons));
}

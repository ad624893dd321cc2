/*
 * Rolls the abilities of equipment by weighted draws from ability tables. `Generate` builds a
 * whole piece: its starting abilities first, then one draw per grade. The two entry points for
 * loose abilities share `PickSkills`, which draws from one table. All of them work through
 * `SkillDraws`, which holds the random source and the ids already taken, so each draw depends on
 * those before it and their order is part of the result.
 */
#include "domain/rules/reward/EquipGenerateSystem.h"

#include <set>

#include "domain/data/drop/DataRandomRule.h"
#include "domain/data/equip/DataEquipSkillTree.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "engine/core/Format.h"
#include "engine/data/DataError.h"
#include "framework/util/SharedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/item/EquipMaster.h"

namespace {
using SkillTable = List<Ref<EquipSkillTableMaster>>;

SkillTable RowsOfSkillTable(int32_t skillTable) {
  return EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(skillTable);
}

// Gives 0 for an ability without a row, the same as for one without a key; `OverlapKeysInUse`
// throws that value out.
int32_t OverlapKeyOf(int32_t skillId) {
  auto row = EquipSkillMaster::Get(skillId);
  return row ? row->OverlapKey : 0;
}

/// The draws of one call: their source, and what they may no longer give.
struct SkillDraws {
  Ref<IRandom> Source;
  // `PickSkill` adds to it although it is const, since a `List` is a handle: whoever passed the
  // list in sees it grow.
  List<int32_t> Taken;
  // With `FullKinds` null no kind is closed, and the second list is then not looked at.
  List<int32_t> FullKinds = nullptr, AllowedInFullKinds = nullptr;

  /// Null, and nothing is drawn, for an ability without a row.
  Ref<UserEquipSkill> GenerateSkill(int32_t skillId) const {
    if (skillId == 0 || !EquipSkillMaster::Get(skillId)) return nullptr;
    auto range = DataRandomRule("EquipSkill", Source).Choice();
    if (!range) throw DataError("there is no random rule EquipSkill");
    auto skill = New<UserEquipSkill>();
    skill->SkillId = skillId;
    // The value is drawn after its range and from the same source, so swapping the two would
    // change what a seed gives.
    skill->SkillValue = Source->Range(range->Min, range->Max + 1);
    return skill;
  }

  Ref<UserEquipSkill> PickSkill(const SkillTable& table) const {
    // Worked out afresh for each pick, because the last pick may have closed further keys.
    const std::set<int32_t> keysInUse = OverlapKeysInUse(table);
    WeightedChoice<int32_t> choice(Source);
    for (auto& row : table) {
      // Rows of weight 0 stay out, so a table with nothing else left gives null.
      if (row->Prob == 0 || Taken.Contains(row->TargetId) || IsOfFullKind(row->TargetId)) continue;
      // The row and its ability may carry different keys, and either one shuts the row out.
      if (keysInUse.contains(row->OverlapKey) || keysInUse.contains(OverlapKeyOf(row->TargetId))) continue;
      choice.Add(row->TargetId, row->Prob);
    }
    if (!choice.Any()) return nullptr;

    int32_t skillId = choice.Choice().first;
    auto skill = GenerateSkill(skillId);
    // Noted even where `GenerateSkill` gave null, so that the same id does not come up again.
    Taken.Add(skillId);
    return skill;
  }

  std::set<int32_t> OverlapKeysInUse(const SkillTable& table) const {
    std::set<int32_t> keys;
    // This covers abilities from elsewhere, such as the starting ones, which this table may not
    // list.
    for (int32_t id : Taken) keys.insert(OverlapKeyOf(id));
    for (auto& row : table) {
      if (Taken.Contains(row->TargetId)) keys.insert(row->OverlapKey);
    }
    // 0 stands for no key. Left in, one taken ability without a key would shut out the rows that
    // have none either.
    keys.erase(0);
    return keys;
  }

  bool IsOfFullKind(int32_t skillId) const {
    if (!FullKinds || (AllowedInFullKinds && AllowedInFullKinds.Contains(skillId))) return false;
    auto row = EquipSkillMaster::Get(skillId);
    return row && FullKinds.Contains(row->RandomAbilityType);
  }
};

List<Ref<UserEquipSkill>> PickSkills(const SkillTable& table, int32_t count, int32_t seed, List<int32_t> exclusiveList,
                                     List<int32_t> exclusiveRandomType, List<int32_t> includeList) {
  // Null tells the caller that the table has no rows; a table whose rows are all excluded gives an
  // empty list instead.
  if (table.empty()) return nullptr;
  SkillDraws draws{.Source = SharedRandom::OrSeeded(seed),
                   .Taken = exclusiveList ? exclusiveList : List<int32_t>(),
                   .FullKinds = exclusiveRandomType,
                   .AllowedInFullKinds = includeList};
  List<Ref<UserEquipSkill>> skills;
  for (int32_t i = 0; i < count; ++i) {
    // A pick that fails is not made up for, so the list may be shorter than `count`.
    if (auto skill = draws.PickSkill(table)) skills.Add(skill);
  }
  return skills;
}
}  // namespace

Ref<UserEquipEntity> EquipGenerateSystem::Generate(uint32_t uid, int32_t equipid, int32_t seed) {
  auto row = EquipMaster::Get(equipid);
  if (!row) throw DataError(Format("there is no equipment {0}", equipid));
  auto entity = New<UserEquipEntity>();
  entity->Uid = uid;
  entity->EquipId = equipid;
  entity->Level = 1;

  SkillDraws draws{.Source = SharedRandom::OrSeeded(seed), .Taken = {}};
  for (int32_t id : {row->StartEquipSkill1, row->StartEquipSkill2, row->StartEquipSkill3, row->StartEquipSkill4}) {
    if (id == 0) continue;
    // Noted before the grades are drawn, so that no grade repeats a starting ability, nor one that
    // shares its overlap key.
    draws.Taken.Add(id);
    if (auto skill = draws.GenerateSkill(id)) entity->MainSkills.Add(skill);
  }

  DataEquipSkillTree tree(row->EquipSkillTree);
  for (int32_t grade = 1; grade <= row->Grade; ++grade) {
    int32_t table = tree.GetSkillTable(grade);
    // A grade without a table draws nothing and leaves the sequence as it was.
    if (table == 0) continue;
    if (auto skill = draws.PickSkill(RowsOfSkillTable(table))) entity->Skills.Add(skill);
  }
  return entity;
}

List<Ref<UserEquipSkill>> EquipGenerateSystem::GenerateSkills(int32_t skillTable, int32_t count, int32_t seed,
                                                              List<int32_t> exclusiveList,
                                                              List<int32_t> exclusiveRandomType,
                                                              List<int32_t> includeList) {
  return PickSkills(RowsOfSkillTable(skillTable), count, seed, exclusiveList, exclusiveRandomType, includeList);
}

List<Ref<UserEquipSkill>> EquipGenerateSystem::RandomAbility(const List<int32_t>& decks, int32_t skillTable,
                                                             int32_t count, int32_t seed, List<int32_t> exclusiveList,
                                                             List<int32_t> exclusiveRandomType,
                                                             List<int32_t> includeList) {
  // Filtered before the draw, so the weights are shared out among the deck's abilities alone.
  auto table = RowsOfSkillTable(skillTable).Where([&](auto& row) { return decks.Contains(row->TargetId); });
  return PickSkills(table, count, seed, exclusiveList, exclusiveRandomType, includeList);
}

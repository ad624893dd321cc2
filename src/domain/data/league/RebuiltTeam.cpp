/*
 * Turns the records of a `TeamRecord` into the objects a fight works with. `RebuildAll` runs each
 * list through a small maker function and drops whatever comes back null, so one unknown entry
 * costs only itself. The account's lists are filled first, because the heroes are then computed
 * from them.
 */
#include "domain/data/league/RebuiltTeam.h"

#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/buff/UserBuffAdsEntity.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "domain/userdata/varkel/UserVarkelUpgradeEntity.h"
#include "master/growth/AscendStatusMaster.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"

namespace {
/// What `make` gives for each record, where it gives anything. The list may be missing or have holes.
template <class Entity, class Make>
auto RebuildAll(const List<Ref<Entity>>& records, Make make) {
  List<std::invoke_result_t<Make, const Ref<Entity>&>> built;
  if (!records) return built;
  for (auto& record : records) {
    if (!record) continue;
    // Dropped records close up, so positions in `built` needn't match those in `records`: of three
    // with an unknown second, the third lands at index 1.
    if (auto one = make(record)) built.Add(one);
  }
  return built;
}

template <class Data>
Ref<Data> IfInTables(Ref<Data> data) {
  // The object is built before the check, since it looks up or holds its own row and `Master()`
  // then tells whether there is one.
  return data->Master() ? data : nullptr;
}
}  // namespace

void TeamRecord::VisitFields(FieldVisitor& visitor) {
  EACH(FIELDS_ONE, Characters, AscendUpgrades, AscendStatus, VarkelUpgrades, VarkelAbilities, HaveSkills, BuffAds)
}

void RebuiltTeam::Rebuild(const TeamRecord& record) {
  AscendUpgrades = RebuildAll(record.AscendUpgrades, [](auto& upgrade) {
    auto row = AscendUpgradeMaster::Get(upgrade->Id);
    // Here the row is checked before anything is built from it, so no `IfInTables` is needed.
    return row ? New<DataAscendUpgrade>(row, upgrade->Level) : nullptr;
  });
  AscendStatus = RebuildAll(record.AscendStatus, [](auto& status) {
    return IfInTables(New<DataAscendStatus>(AscendStatusMaster::Get(status->Id), status->Level, 0));
  });
  VarkelUpgrades = RebuildAll(record.VarkelUpgrades, [](auto& upgrade) {
    return IfInTables(New<DataVarkelUpgrade>(VarkelUpgradeMaster::Get(upgrade->Id), upgrade->Level, 0));
  });
  // Nothing is looked up or converted: the new list refers to the same ability objects as the
  // record.
  VarkelAbilities = RebuildAll(record.VarkelAbilities, [](auto& ability) { return ability; });
  BuffAds = RebuildAll(record.BuffAds, [](auto& buff) { return IfInTables(New<DataBuffAds>(buff->Key, buff->Level)); });
  HaveSkills = RebuildAll(record.HaveSkills, [](auto& skill) {
    return IfInTables(New<DataMainSkill>(skill->Id, skill->Level, skill->ALevel));
  });
  // Must stay last: the lambda reads the six lists assigned above, and run earlier it would
  // compute heroes from empty or previous ones.
  Characters = RebuildAll(record.Characters, [this](auto& snapshot) -> Ref<DataCharacterHero> {
    try {
      auto hero = UserAscendCharacterUseCase::GetModel(snapshot, AscendUpgrades, AscendStatus, VarkelUpgrades,
                                                       VarkelAbilities, BuffAds, HaveSkills);
      return hero ? hero->Data() : nullptr;
    } catch (const std::exception&) {  // with belongings that make no sense; the others' teams must not fail with it
      // `RebuildAll` leaves this hero out and goes on with the next.
      return nullptr;
    }
  });
}

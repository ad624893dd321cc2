/*
 * Raises the levels that a player researches or buys, rolls the hero's abilities, and sets up the
 * hero in play. `Research` and `BuyUpgrades` lift only what is below the target, so calling them
 * again with the same level adds nothing. `RollHeroAbilities` draws afresh each time, and `Fight`
 * adds its picks to those already made. All of them end in `Store`, so that the hero is built anew
 * with the gains.
 */
#include "tools/players/Career.h"

#include "base/App.h"
#include "domain/data/ability/ProjectUtilAbilities.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/define/E_UnionTable.h"
#include "master/define/SkillEnums.h"

namespace {

/// The group of `EquipSkillTableMaster` from which hero abilities of a middle grade are rolled.
constexpr int32_t HeroAbilityTable = 1403;
/// What is picked in turn. Fixed, so that a new ability among the choices changes no sample player.
constexpr int32_t Picked[]{10000, 12500, 20400, 22700, 25200, 27700, 30000, 32500};

}  // namespace

void Career::Research(int32_t level) {
  for (auto& row : LabAbilityMaster::GetList()) {
    // Each row allows its group to rise to the level of that row. If a group has rows for levels
    // 1, 2 and 3 and the target is 2, the first two rows add a level each and the third adds none.
    while (_user->GetLabAbilityLevel(row->GroupId) < std::min(row->Level, level))
      _user->LevelupLabAbility(row->GroupId);
  }
  Store();
}

void Career::BuyUpgrades(int32_t level) {
  // How many steps are missing, as `Upgrade` takes steps and not a target. At level 12 with a
  // maximum of 50, a target of 900 gives 38; a target of 10 gives -2, which becomes 0, so nothing
  // is ever lowered.
  auto missing = [level](auto& model) {
    return std::max(std::min(level, model->Data()->MaxLevel()) - model->Level(), 0);
  };

  auto ascend = New<UserAscendUpgradeUseCase>();
  for (auto& upgrade : ascend->GetAll()) {
    upgrade->Upgrade(missing(upgrade));
    ascend->Update(upgrade);
  }
  for (auto& status : ascend->GetAllStatus()) {
    status->Upgrade(missing(status), 0);
    ascend->Update(status);
  }
  auto heroPoints = New<UserVarkelUpgradeUseCase>();
  for (auto& line : heroPoints->GetAll()) {
    line->Upgrade(missing(line));
    heroPoints->Update(line);
  }
  Store();
}

void Career::RollHeroAbilities() {
  auto abilities = New<UserVarkelAbilityUseCase>();
  for (auto& set : abilities->GetAll()) {
    // As many abilities as there are unlocked slots, with a new seed for each set, so that the
    // sets differ.
    set->SetAbilities(
        EquipGenerateSystem::GenerateSkills(HeroAbilityTable, abilities->GetUnlockAbilitySlot(), NextSeed()));
    abilities->Update(set);
  }
  Store();
}

void Career::Fight(int32_t heroLevel, int32_t picks) {
  // The experience is set, not added: for level 10 it is the sum for 9 levels, and whatever the
  // hero had before is gone.
  _hero->SetExp(App::LevelTable()->Get(E_UnionTable::CharacterLevel)->Sum(heroLevel - 1));

  List<int32_t> deck = New<DeckRandomAbililtyUseCase>(_user, _hero)->GetDeck(E_RandomAbilityTableType::Default);
  for (int32_t i = 0; i < picks; ++i) {
    // Begins again after the eighth: ten picks take all eight abilities once, and the first two a
    // second time.
    const int32_t id = Picked[size_t(i) % std::size(Picked)];
    // An ability that is not in the deck or is already at its maximum uses up its turn, so `picks`
    // is an upper bound. The maximum is asked for again each time, since the earlier picks count
    // towards it.
    if (!deck.Contains(id) || ProjectUtil::GetRandomAbilityMaxLevel(_hero->SelectAbilitySkills()).Contains(id))
      continue;
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = New<UserEquipSkill>();
    pick->Ability->SkillId = id;
    pick->List = {id};
    _hero->AddSelectRandomAbility(pick);
  }
  Store();
}

/*
 * Keeps two views of a hero's picks in step, the records that are saved and the abilities made
 * from them, and passes granted abilities and upgrades on to DataCharacter. Grants and picks are
 * also held in _sources. Rerolls are counted for each group until a pick of that group ends them.
 * Ascension upgrades may move the highest level, so the methods that apply them finish with
 * LimitLevel.
 */
#include "domain/userdata/hero/UserCharacterModel.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/ProjectUtilAbilities.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/GrantedAbilities.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/define/SkillEnums.h"

namespace {

bool IsSpecialPick(const Ref<UserCharacterRandomAbility>& pick) {
  return pick->Group == int32_t(E_RandomAbilityTableType::Special);
}

/// Null where the tables no longer have it.
Ref<DataCharacterAbility> AbilityOfPick(const UserCharacterRandomAbility& pick) {
  return pick.Ability ? DataCharacterAbility::Create(pick.Ability->SkillId, pick.Ability->SkillValue) : nullptr;
}

constexpr auto DataOfUpgrade = [](const auto& upgrade) { return upgrade->Data(); };

}  // namespace

UserCharacterModel::Picks UserCharacterModel::SelectAbilitySkillsForDTO() const {
  return _userSelectAbilitySkills.Where(std::not_fn(IsSpecialPick));
}

UserCharacterModel::Picks UserCharacterModel::SelectSpecialAbilitySkillsForDTO() const {
  return _userSelectAbilitySkills.Where(IsSpecialPick);
}

int32_t UserCharacterModel::SelectAbilitySkillCount() const {
  return GetSelectAbilityCount(int32_t(E_RandomAbilityTableType::Default));
}
int32_t UserCharacterModel::SelectAbilitySkillBonusCount() const {
  return GetSelectAbilityCount(int32_t(E_RandomAbilityTableType::Bonus));
}

// Counts the saved records, not the abilities made from them, so a pick that the tables no longer
// have still counts. For the special group the answer is 0, since the two conditions can't both
// hold.
int32_t UserCharacterModel::GetSelectAbilityCount(int32_t group) const {
  return int32_t(std::ranges::count_if(_userSelectAbilitySkills.Items(),
                                       [&](auto& pick) { return !IsSpecialPick(pick) && pick->Group == group; }));
}

bool UserCharacterModel::IsRandomAbilityMax() const {
  // Judges RandomPicks alone: special picks take no part, nor do picks for which the tables had no
  // ability.
  return ProjectUtil::IsRandomAbilitySlotFull(_dataCharacter, _sources.RandomPicks) &&
         ProjectUtil::IsRandomAbilityMaxLevelAll(_sources.RandomPicks);
}

void UserCharacterModel::AddSelectRandomAbility(Ref<UserCharacterRandomAbility> ability) {
  // The record is kept before the ability is looked up, so a pick without an ability is still
  // saved and counted and still ends the open rerolls. Only the stats go without it.
  _userSelectAbilitySkills.Add(ability);
  _openRerolls.RemoveIf([&](auto& open) { return open->Group == ability->Group; });
  auto picked = AbilityOfPick(*ability);
  if (!picked) return;

  picked->SetRandomAbility(true);
  if (IsSpecialPick(ability)) {
    _sources.SpecialPicks.Add(picked);
    _dataCharacter->AddSelectSpecialAbility(picked);
  } else {
    _sources.RandomPicks.Add(picked);
    _dataCharacter->AddSelectRandomAbility(picked);
  }
}

Ref<UserAbilityRerolls> UserCharacterModel::OpenRerolls(int32_t group) const {
  auto open = _openRerolls.Find([group](auto& rerolls) { return rerolls->Group == group; });
  if (open) return open;
  // The fresh record isn't added to the list, so merely asking leaves nothing behind to save;
  // AddReroll adds it.
  open = New<UserAbilityRerolls>();
  open->Group = group;
  return open;
}

void UserCharacterModel::AddReroll(int32_t group, bool isPaid) {
  auto rerolls = New<UserAbilityRerolls>(*OpenRerolls(group));  // the store shares the old one
  ++(isPaid ? rerolls->Paid : rerolls->Free);
  // The new record takes the place of the group's old one, so that OpenRerolls finds a single
  // record. From Free 1 and Paid 0, a paid reroll leaves one record with Free 1 and Paid 1.
  _openRerolls.RemoveIf([group](auto& open) { return open->Group == group; });
  _openRerolls.Add(rerolls);
}

void UserCharacterModel::InitializeSelectRandomAbility(const Picks& randomAbility) {
  // Null entries are dropped because the loop below and the counting methods dereference each
  // pick.
  _userSelectAbilitySkills = randomAbility ? randomAbility.Where([](auto& pick) { return bool(pick); }) : Picks();
  _sources.RandomPicks = {};
  _sources.SpecialPicks = {};
  for (auto& pick : _userSelectAbilitySkills) {
    auto ability = AbilityOfPick(*pick);
    if (ability) (IsSpecialPick(pick) ? _sources.SpecialPicks : _sources.RandomPicks).Add(ability);
  }
}

void UserCharacterModel::UpdateAllCharacterAbility(const Abilities& abilities) {
  // A copy of the list, as in the four methods that follow, so that later changes to the caller's
  // list don't reach _sources.
  _sources.AllHeroes = abilities.Copy();
  _dataCharacter->UpdateAllCharacterAbility(abilities);
}

void UserCharacterModel::UpdateLabAbility(const Abilities& abilities) {
  _sources.Laboratory = abilities.Copy();
  _dataCharacter->UpdateLabAbility(abilities);
}

void UserCharacterModel::UpdateAccountAbility(const Abilities& abilities) {
  _sources.Account = abilities.Copy();
  _dataCharacter->UpdateAccountAbility(abilities);
}

void UserCharacterModel::UpdateVarkelAbility(const Abilities& abilities) {
  _sources.Varkel = abilities.Copy();
  _dataCharacter->UpdateVarkelAbilities(abilities);
}

void UserCharacterModel::UpdateBuffAbility(const Abilities& abilities) {
  _sources.Buffs = abilities.Copy();
  _dataCharacter->UpdateBuffAbility(abilities);
}

void UserCharacterModel::UpdateAscendUpgrade(const AscendUpgrades& upgrades, const AscendStatuses& status) {
  _sources.AscendStatus = GrantedAbilities::OfBoughtStatuses(status);
  _dataCharacter->UpdateAscendUpgrades(upgrades.Select(DataOfUpgrade), _sources.AscendStatus);
  // Must come after the new upgrades, since MaxLevel may have dropped with them.
  LimitLevel();
  _subjectExp.Send(0);  // for who shows the level: the highest one may have moved
}

void UserCharacterModel::UpdateVarkelUpgrade(const VarkelUpgrades& upgrades) {
  _dataCharacter->UpdateVarkelUpgrades(upgrades.Select(DataOfUpgrade));
}

// Hands over all three kinds in one call and checks the level once. Unlike UpdateAscendUpgrade, it
// sends nothing on _subjectExp.
void UserCharacterModel::UpdateUpgrades(const AscendUpgrades& ascends, const AscendStatuses& ascendstatus,
                                        const VarkelUpgrades& varkel) {
  _dataCharacter->UpdateUpgrades(ascends.Select(DataOfUpgrade), GrantedAbilities::OfBoughtStatuses(ascendstatus),
                                 varkel.Select(DataOfUpgrade));
  LimitLevel();
}

void UserCharacterModel::LimitLevel() {
  if (_level <= MaxLevel()) return;
  // Only ever lowers the level and leaves _exp alone: at level 120 with a highest level of 100 the
  // hero goes to 100 and keeps what it has gained.
  _level = MaxLevel();
  _dataCharacter->UpdateLevel(_level);
}

void UserCharacterModel::UpdateUpgradesFromStores() {
  auto ascend = New<UserAscendUpgradeUseCase>();
  UpdateUpgrades(ascend->GetAll(), ascend->GetAllStatus(), New<UserVarkelUpgradeUseCase>()->GetAll());
}

void UserCharacterModel::UpdateMainAbility(const MainSkills& skills, const MainSkills& haveSkills) {
  _dataCharacter->UpdateMainAbility(skills, haveSkills);
}

void UserCharacterModel::UpdateMainAbility(E_MainSkillSlot slot, const MainSkills& skills,
                                           const MainSkills& haveSkills) {
  _dataCharacter->UpdateMainAbility(slot, skills, haveSkills);
}

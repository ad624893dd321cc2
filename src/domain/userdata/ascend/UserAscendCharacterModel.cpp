/*
 * Turns a stored snapshot back into a full `DataCharacterHero`. The helpers convert gear, picks,
 * owned heroes and main skills into their data forms and leave out what can't be built. The
 * constructor first reads pets, runes and varkel abilities into its fields, then sorts the
 * abilities by origin into `HeroAbilitySources`, creates the hero from all this, and adds main
 * skills and upgrades last. Loadout, levels and laboratory come from the snapshot, while buffs,
 * status, upgrades and varkel bonuses come from the arguments.
 */
#include "domain/userdata/ascend/UserAscendCharacterModel.h"

#include <limits>
#include <set>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/hero/HeroAbilitySources.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/GrantedAbilities.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/pet/UserPetEntity.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "master/companion/PetMaster.h"
#include "master/define/GrowthEnums.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroMaster.h"

namespace {

List<Ref<DataEquip>> SnapshotEquips(const UserAscendCharacterEntity& snapshot,
                                    const List<Ref<DataAscendUpgrade>>& upgrades) {
  // The value of this one upgrade goes to each piece as an addition to its highest level; without
  // the upgrade it is 0. The list must hold no null up to the match, since the search reads each
  // entry.
  auto cap = upgrades.Find([](auto& upgrade) { return upgrade->Type() == E_AscendUpgradeType::MaxLevelEquip; });
  int32_t addMaxLevel = cap ? cap->SkillValue() : 0;

  List<Ref<DataEquip>> equips;
  for (auto& piece : snapshot.Equips) {
    if (!piece) continue;
    auto equip = DataEquip::Create(piece->EquipId, piece->Level, 0, addMaxLevel, piece->OverLevel, piece->OverGrade);
    if (!equip) continue;
    equip->SetUserSkill(piece->MainSkills, piece->Skills, piece->OverSkills, piece->ChangeSkills, piece->AbyssSkills);
    equips.Add(equip);
  }
  return equips;
}

AbilityList SnapshotPicks(const UserCharacterEntity& hero, E_RandomAbilityTableType group) {
  AbilityList abilities;
  for (auto& pick : hero.SelectAbilitySkills) {
    // Skill id 0 counts as no pick. The constructor calls this once for `Default` and once for
    // `Special`, so a pick of any other group gives nothing.
    if (!pick || !pick->Ability || pick->Ability->SkillId == 0 || pick->Group != int32_t(group)) continue;
    auto ability = DataCharacterAbility::Create(pick->Ability->SkillId, pick->Ability->SkillValue);
    if (ability) abilities.Add(ability);
  }
  return abilities;
}

/// A snapshot doesn't know how far the other heroes had grown: all that they can give counts, once for each. Older
/// saves may hold copies of one.
AbilityList AbilitiesOfOwnedHeroes(const List<int32_t>& heroIds) {
  AbilityList abilities;
  std::set<int32_t> counted;
  for (int32_t id : heroIds) {
    auto hero = HeroMaster::Get(id);
    // `insert` reports false for an id that is already in the set: the ids 3, 3, 5 give the
    // abilities of 3 once and those of 5 once.
    if (!hero || !counted.insert(id).second) continue;
    abilities.AddRange(GrantedAbilities::ForAllHeroes(hero->AbilityGroupId, std::numeric_limits<int32_t>::max()));
  }
  return abilities;
}

List<Ref<DataMainSkill>> SnapshotSkills(const UserAscendCharacterEntity& snapshot) {
  List<Ref<DataMainSkill>> skills;
  for (auto& card : snapshot.Skills) {
    if (!card) continue;
    // The object is made even for an id without a row; a null `Master()` tells so, and the skill
    // is dropped.
    if (auto skill = New<DataMainSkill>(card->Id, card->Level, card->ALevel); skill->Master()) skills.Add(skill);
  }
  return skills;
}

template <class Source>
AbilityList AbilityOfEach(const List<Ref<Source>>& sources) {
  AbilityList abilities;
  for (auto& source : sources) {
    // A source may have no ability to give, and then adds nothing.
    if (source && source->Ability()) abilities.Add(source->Ability());
  }
  return abilities;
}

}  // namespace

// Needs a snapshot with a hero in it, since the initialisers read both without a check. The static
// `UserAscendCharacterUseCase::GetModel` tests this, and that the hero has a row, before it comes
// here.
UserAscendCharacterModel::UserAscendCharacterModel(const Ref<UserAscendCharacterEntity>& entity,
                                                   const List<Ref<DataAscendUpgrade>>& upgrades,
                                                   const List<Ref<DataAscendStatus>>& ascendStatus,
                                                   const List<Ref<DataVarkelUpgrade>>& varkelUpgrades,
                                                   const List<Ref<UserEquipSkill>>& varkelAbilities,
                                                   const List<Ref<DataBuffAds>>& buffs,
                                                   const List<Ref<DataMainSkill>>& haveSkills)
    : _selectAbilitySkills(entity->Character->SelectAbilitySkills.Copy()),
      _hasCharacters(entity->HasCharacters.Copy()),
      _timeStamp(entity->TimeStamp) {
  // Has to run before the hero is made below, which is given `_pets` and `_runes` as they stand
  // then.
  ReadCompanions(*entity);
  for (auto& skill : varkelAbilities) {
    if (!skill) continue;
    if (auto ability = New<DataCharacterAbility>(skill); ability->Master()) _varkelAbilities.Add(ability);
  }

  const UserCharacterEntity& hero = *entity->Character;
  const HeroAbilitySources sources{.AllHeroes = AbilitiesOfOwnedHeroes(_hasCharacters),
                                   .Laboratory = GrantedAbilities::OfLaboratory(entity->LabAbility),
                                   .Varkel = _varkelAbilities,
                                   .Buffs = AbilityOfEach(buffs),
                                   .AscendStatus = AbilityOfEach(ascendStatus),
                                   .RandomPicks = SnapshotPicks(hero, E_RandomAbilityTableType::Default),
                                   .SpecialPicks = SnapshotPicks(hero, E_RandomAbilityTableType::Special)};
  _data = New<DataCharacterHero>(HeroMaster::Get(hero.HeroId), SnapshotEquips(*entity, upgrades), _pets, _runes,
                                 hero.Level, hero.GrowLevel, sources);
  // The first list holds the skills of the snapshot. The second comes from the caller:
  // `UserAscendCharacterUseCase::GetModel(int32_t)` passes the account's present main skills.
  _data->UpdateMainAbility(SnapshotSkills(*entity), haveSkills);
  // Follows `UpdateMainAbility`, so that the active skills are read after the main skills went in.
  _data->SetActiveSkillForAI(_data->ActiveSkills());
  _data->UpdateUpgrades(upgrades, AbilityOfEach(ascendStatus), varkelUpgrades);
}

void UserAscendCharacterModel::ReadCompanions(const UserAscendCharacterEntity& entity) {
  for (auto& pet : entity.Pets) {
    auto row = pet ? PetMaster::Get(pet->PetId) : nullptr;
    if (!row) continue;
    // Record and data form are added together, so one index means the same pet in `_petEntities`
    // and `_pets`; a record without a row goes into neither. The runes below follow the same rule.
    _petEntities.Add(pet);
    _pets.Add(New<DataCharacterPet>(row, pet->Level));
  }
  for (auto& rune : entity.Runes) {
    auto model = UserEquipModel::TryCreate(rune, 0);
    if (!model) continue;
    _runeEntities.Add(rune);
    _runes.Add(model->DataEquip());
  }
}

/*
 * Builds the snapshot of a hero for other players from either of two sources. Both ways start with
 * `NewPublicSnapshot`, which fills in the hero's numbers and the account's present laboratory and
 * hero-point growth, and then add the loadout. For the hero in play, gear and main skills are
 * looked up in the stores by the ids that the models give. For an ascended hero they are written
 * anew from its `DataCharacterHero`, while picks, pets and runes are taken from the lists of its
 * model.
 */
#include "domain/userdata/ascend/UserAscendCharacterEntityExtension.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/item/EquipMaster.h"

namespace {

/// With the hero's numbers, and all that the account gives it now.
Ref<UserAscendCharacterEntity> NewPublicSnapshot(int32_t uid, const DataCharacterHero& hero,
                                                 const UserDataModel& user) {
  auto snapshot = New<UserAscendCharacterEntity>();
  snapshot->Uid = uid;
  snapshot->TimeStamp = App::Ntp()->UnixTimeMs();

  snapshot->Character = New<UserCharacterEntity>();
  snapshot->Character->HeroId = hero.HeroId();
  snapshot->Character->Uid = hero.Uid();
  snapshot->Character->Level = hero.Level();
  snapshot->Character->GrowLevel = hero.GrowLevel();

  snapshot->LabAbility = user.LabAbility().Copy();
  // Only the abilities of the slot in use go along, not those of other slots.
  snapshot->VarkelAbility = New<UserVarkelAbilityUseCase>()->GetModel(user.CurrentAbilitySlot())->Abilities();
  for (auto& line : New<UserVarkelUpgradeUseCase>()->GetAll()) {
    snapshot->VarkelUpgrades.Add(line->ToEntity());
  }
  return snapshot;
}

/// All its abilities stand in one list, whatever their origin.
Ref<UserEquipEntity> FlatRecordOf(const Ref<DataEquip>& equip) {
  // The other ability lists of the record, such as `MainSkills` and `OverSkills`, are left as a
  // new record has them. `SnapshotEquips` reads those lists too, so an ability written to two of
  // them would be handed over twice.
  auto piece = New<UserEquipEntity>();
  piece->EquipId = equip->Master()->id;
  piece->Uid = equip->Uid();
  piece->Level = equip->EquipLevel();
  piece->OverLevel = equip->OverLevel();
  for (auto& ability : equip->AbilitySkills()) {
    auto skill = New<UserEquipSkill>();
    skill->SkillId = ability->EquipSkillId();
    skill->SkillValue = ability->UserValue();
    piece->Skills.Add(skill);
  }
  return piece;
}

}  // namespace

Ref<UserAscendCharacterEntity> UserAscendCharacterEntityExtension::Create(const Ref<UserCharacterModel>& characterModel,
                                                                          const Ref<UserDataModel>& userModel) {
  auto snapshot = NewPublicSnapshot(0, *characterModel->DataCharacter(), *userModel);
  // Replaces the level that `NewPublicSnapshot` took from the hero's data with the model's own;
  // the other `Create` keeps the former.
  snapshot->Character->Level = characterModel->Level();
  snapshot->Character->SelectAbilitySkills = characterModel->SelectAbilitySkillsForDTO();

  const Ref<IRepository>& stores = App::Repository();
  for (auto& equip : characterModel->Equips()) {
    // An empty place, or a piece that the store doesn't find, is left out, so the position in the
    // list doesn't tell the place.
    if (auto stored = equip ? stores->Equip()->Get(equip->Uid()) : nullptr) snapshot->Equips.Add(stored);
  }
  for (int32_t id : UserMainSkillUseCase::OpenSlots(*userModel, *characterModel)) {
    // Id 0 is an open slot with no skill in it.
    if (auto stored = id != 0 ? stores->Skill()->Get(id) : nullptr) snapshot->Skills.Add(stored);
  }
  for (auto& hero : stores->Character()->GetAll()) snapshot->HasCharacters.Add(hero->HeroId);
  for (auto& pet : characterModel->Pets()) {
    if (pet) snapshot->Pets.Add(pet->ToEntity());
  }
  for (auto& rune : characterModel->Runes()) {
    if (rune) snapshot->Runes.Add(rune->ToEntity());
  }
  return snapshot;
}

Ref<UserAscendCharacterEntity> UserAscendCharacterEntityExtension::Create(
    const Ref<UserAscendCharacterModel>& ascendCharacter, const Ref<UserDataModel>& userModel) {
  const DataCharacterHero& hero = *ascendCharacter->Data();
  auto snapshot = NewPublicSnapshot(1, hero, *userModel);
  snapshot->Character->SelectAbilitySkills = ascendCharacter->SelectAbilitySkills().Copy();
  // The rebuilt hero holds finished pieces instead of stored records, so each is turned back into
  // a record.
  snapshot->Equips = hero.Equips().Select(FlatRecordOf);
  for (auto& ability : hero.MainSkills()) {
    auto skill = New<UserMainSkillEntity>();
    skill->Id = ability->IdForMainSKill();
    skill->Level = ability->Level();
    snapshot->Skills.Add(skill);
  }
  // The heroes owned when the snapshot was taken, not those owned now, although the growth filled
  // in above is today's.
  snapshot->HasCharacters = ascendCharacter->HasCharacters().Copy();
  snapshot->Pets = ascendCharacter->PetEntities().Copy();
  snapshot->Runes = ascendCharacter->RuneEntities().Copy();
  return snapshot;
}

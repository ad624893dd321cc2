/*
 * Gathers ability ids from the rules of the unlock table and from lab research. The constructor
 * wraps each table row in a rule once, and the queries then ask those rules about the account's
 * records and the hero's present picks. GetDeck builds on GetUnlockAbilities, appends the lab's
 * ids and filters the joined list last, so that the filter covers both sources.
 */
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/ability/DataUnlockRandomAbility.h"
#include "domain/data/ability/ProjectUtilAbilities.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/ability/UnlockRandomAbilityMaster.h"
#include "master/define/SkillEnums.h"

namespace {
// Rounds down to a multiple of the family size, so that ids of one family compare equal. With a
// size of 10, 53 and 57 would both give 50.
int32_t FamilyOf(int32_t id) { return id - id % DataCharacterAbility::FamilySize; }
}  // namespace

DeckRandomAbililtyUseCase::DeckRandomAbililtyUseCase(Ref<UserDataModel> userModel,
                                                     Ref<UserCharacterModel> characterModel)
    : _userModel(std::move(userModel)), _characterModel(std::move(characterModel)) {
  for (const auto& row : UnlockRandomAbilityMaster::GetList()) _unlockAbilities.Add(New<DataUnlockRandomAbility>(row));
}

List<int32_t> DeckRandomAbililtyUseCase::GetUnlockAbilities(E_RandomAbilityTableType levelAbilityType) const {
  int32_t stageCount = _userModel->BestRecordStageTotal();
  int32_t clearWorld = _userModel->BestRecordWorld();
  // The best world counts as cleared only when the stage total reaches that world's count. If
  // world 3 needed 30 stages, a total of 29 would give 2 and 30 would give 3.
  if (stageCount < DataWorld::GetStageTotalCount(clearWorld)) --clearWorld;

  AbilityList picks = _characterModel->DataCharacter()->SelectRandomAbilities();
  List<int32_t> atMaxLevel = ProjectUtil::GetRandomAbilityMaxLevel(picks), families;
  for (const auto& pick : picks) families.Add(pick->ConvertRandomAbilityIdGroup());

  List<int32_t> ids;
  for (const auto& rule : _unlockAbilities) {
    if (rule->AbilityType() != levelAbilityType) continue;
    if (rule->IsActive(clearWorld, stageCount, _userModel, atMaxLevel, families)) ids.Add(rule->Master()->EquipSkill);
  }
  return ids;
}

List<int32_t> DeckRandomAbililtyUseCase::GetDeck(E_RandomAbilityTableType levelAbilityType) const {
  List<int32_t> deck = GetUnlockAbilities(levelAbilityType);
  for (const auto& research : _userModel->LabAbility()) {
    if (research->Level == 0) continue;
    DataLabAbilityGroup group(research->Id);
    if (levelAbilityType == E_RandomAbilityTableType::Default) {
      deck.AddRange(group.GetUnlockRandomAbilities(research->Level));
    } else if (levelAbilityType == E_RandomAbilityTableType::Special) {
      deck.AddRange(group.GetUnlockSpecialAbilities(research->Level));
    }
  }
  // Compared by family and not by id, so one ability at its maximum takes out each deck entry of
  // its family, whichever id stands there.
  const auto whole =
      ProjectUtil::GetRandomAbilityMaxLevel(_characterModel->DataCharacter()->SelectRandomAbilities()).Select(FamilyOf);
  return deck.Where([&](int32_t id) { return !whole.Contains(FamilyOf(id)); });
}

List<int32_t> DeckRandomAbililtyUseCase::GetUnlockAbilitiesByAscend(int32_t ascendLastStageBefore) const {
  List<int32_t> ids;
  for (const auto& rule : _unlockAbilities) {
    if (rule->AbilityType() != E_RandomAbilityTableType::Default) continue;
    if (rule->IsAscendUnlock(_userModel, ascendLastStageBefore)) ids.Add(rule->Master()->EquipSkill);
  }
  return ids;
}

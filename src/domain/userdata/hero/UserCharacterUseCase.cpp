/*
 * Builds playable heroes from the stored records and writes them back. GetCopy reads the record,
 * resolves its slots, gathers the abilities that other stores grant and lets Equip add upgrades,
 * skills and look; Renew takes the same steps on a model that exists. GetCurrent builds the hero
 * in play once and keeps it in the shared InPlay state, and GetModel hands out that same object
 * for its uid. Changes to a model reach the save through Update.
 */
#include "domain/userdata/hero/UserCharacterUseCase.h"

#include "base/App.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserBuffAdsUseCase.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/GrantedAbilities.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/config/StartUserMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/EquipEnums.h"
#include "master/hero/HeroMaster.h"

namespace {

template <class Model>
List<Ref<Model>> PaddedTo(List<Ref<Model>> slots, int32_t count) {
  while (slots.Count() < count) slots.Add(nullptr);
  return slots;
}

UserCharacterModel::Abilities AbilitiesOfActiveBuffs() {
  UserCharacterModel::Abilities abilities;
  for (auto& buff : New<UserBuffAdsUseCase>()->GetAll()) {
    if (buff->IsActive() && buff->Data()->Ability()) abilities.Add(buff->Data()->Ability());
  }
  return abilities;
}

}  // namespace

UserCharacterUseCase::UserCharacterUseCase() : _stores(App::Repository()) {}

Ref<UserCharacterModel> UserCharacterUseCase::GetCurrent() const {
  auto& hero = _stores->InPlay().Hero;
  if (hero) return hero;
  // The reference points at the shared field, so this fills it for later calls too. A null result
  // isn't remembered: the next call tries again.
  if (auto user = New<UserDataUseCase>()->GetModel()) hero = GetCopy(user->CurrentCharacterUid());
  return hero;
}

Ref<UserCharacterModel> UserCharacterUseCase::GetModel(uint32_t uid) const {
  auto current = GetCurrent();
  return current && current->Uid() == uid ? current : GetCopy(uid);
}

Ref<UserCharacterModel> UserCharacterUseCase::GetCopy(uint32_t uid) const {
  auto entity = _stores->Character()->Get(uid);
  if (!entity || !HeroMaster::Get(entity->HeroId)) return nullptr;
  auto hero = New<UserCharacterModel>(entity, EquipsIn(entity->Equips), PetsIn(entity->Pets), RunesIn(entity->Runes),
                                      CollectAbilities());
  Equip(hero);
  return hero;
}

void UserCharacterUseCase::Renew(const Ref<UserCharacterModel>& hero) const {
  // Starts from the stored record, so changes that haven't gone through Update are lost here. The
  // record must exist, as it is used without a test.
  auto entity = _stores->Character()->Get(hero->Uid());
  hero->Reset(entity, EquipsIn(entity->Equips), PetsIn(entity->Pets), RunesIn(entity->Runes), CollectAbilities());
  Equip(hero);
}

HeroAbilitySources UserCharacterUseCase::CollectAbilities() const {
  auto user = New<UserDataUseCase>()->GetModel();
  auto account = New<AccountSkillManager>();
  account->Renew();
  // The picks are left out, because the model takes them from the record. The user must be loaded
  // by now, since its model is used without a test.
  return {.AllHeroes = GetAllCharacterAbilities(),
          .Laboratory = GrantedAbilities::OfLaboratory(user->LabAbility()),
          .Account = account->Abilities(),
          .Varkel = New<UserVarkelAbilityUseCase>()->GetOpenAbilities(user->CurrentAbilitySlot()),
          .Buffs = AbilitiesOfActiveBuffs(),
          .AscendStatus = GrantedAbilities::OfBoughtStatuses(New<UserAscendUpgradeUseCase>()->GetAllStatus())};
}

/// What comes on top of its slots and abilities: upgrades, skills and look.
void UserCharacterUseCase::Equip(const Ref<UserCharacterModel>& hero) const {
  auto user = New<UserDataUseCase>()->GetModel();
  auto ascend = New<UserAscendUpgradeUseCase>();
  hero->UpdateUpgrades(ascend->GetAll(), ascend->GetAllStatus(), New<UserVarkelUpgradeUseCase>()->GetAll());
  New<UserMainSkillUseCase>()->ApplyTo(hero, user);
  // With uid 0 no look is borrowed. Where the record of the look is gone, the hero keeps its own.
  if (uint32_t look = user->AppearanceCharacterUid(); look != 0) {
    if (auto appearance = _stores->Character()->Get(look)) hero->SetAppearance(appearance->HeroId);
  }
  // Comes last because it reads the active skills, which must be those left after ApplyTo.
  hero->DataCharacter()->SetActiveSkillForAI(hero->DataCharacter()->ActiveSkills());
}

List<Ref<UserEquipModel>> UserCharacterUseCase::EquipsIn(const List<uint32_t>& slots) const {
  auto equips = New<UserEquipUseCase>();
  List<Ref<UserEquipModel>> pieces;
  for (uint32_t uid : slots) {
    auto worn = uid != 0 ? equips->GetModel(uid) : nullptr;
    // The count so far is the index of the slot being filled, so each saved entry has to add
    // exactly one element, even a null. For saved uids 15 and 0, the second asks for the piece of
    // slot 1.
    pieces.Add(worn ? worn : equips->GetTempModelByEquipSlot(E_EquipSlot(pieces.Count())));
  }
  return PaddedTo(pieces, int32_t(E_EquipSlot::MaxSlot));
}

List<Ref<UserPetModel>> UserCharacterUseCase::PetsIn(const List<uint32_t>& slots) const {
  auto pets = New<UserPetUseCase>();
  return PaddedTo(slots.Select([&](uint32_t id) { return pets->GetModel(int32_t(id)); }),
                  GlobalConfigMaster::GetInt(E_GlobalConfig::PetSlotCount));
}

List<Ref<UserEquipModel>> UserCharacterUseCase::RunesIn(const List<uint32_t>& slots) const {
  auto runes = New<UserEquipRuneUseCase>();
  return PaddedTo(slots.Select([&](uint32_t uid) { return uid != 0 ? runes->GetModel(uid) : nullptr; }),
                  UserCharacterModel::RuneSlotCount());
}

Ref<UserCharacterModel> UserCharacterUseCase::GetModelWithGroupKey(int32_t groupKey) const {
  // The integer division drops the last digit: heroes 1041 and 1045 both have group key 104, and
  // the one that comes first in the store is taken.
  auto entity = GetAllEntity().Find([&](auto& hero) { return hero->HeroId / 10 == groupKey; });
  return entity ? GetModel(entity->Uid) : nullptr;
}

Ref<UserCharacterModel> UserCharacterUseCase::GetModelByHeroId(int32_t id) const {
  // The hero in play is tried first, because GetById takes the first stored record, which may be
  // another copy of the same hero.
  if (auto current = GetCurrent(); current && current->HeroId() == id) return current;
  auto entity = _stores->Character()->GetById(id);
  return entity ? GetModel(entity->Uid) : nullptr;
}

List<Ref<UserCharacterModel>> UserCharacterUseCase::GetAll() const {
  List<Ref<UserCharacterModel>> heroes;
  for (auto& entity : GetAllEntity()) {
    // The hero in play enters the list as the shared object, the others as models built for this
    // call.
    if (auto hero = GetModel(entity->Uid)) heroes.Add(hero);
  }
  return heroes;
}

List<Ref<UserCharacterEntity>> UserCharacterUseCase::GetAllEntity() const { return _stores->Character()->GetAll(); }

List<Ref<UserCharacterEntity>> UserCharacterUseCase::GetEachOnce() const {
  List<Ref<UserCharacterEntity>> heroes;
  for (auto& entity : GetAllEntity()) {
    // Keeps the first record of each hero. For the grow level it doesn't matter which, since the
    // repository keeps it equal among copies.
    if (!heroes.Find([&](auto& hero) { return hero->HeroId == entity->HeroId; })) heroes.Add(entity);
  }
  return heroes;
}

bool UserCharacterUseCase::IsExistCharacter(int32_t heroId) const {
  return bool(_stores->Character()->GetById(heroId));
}

List<uint32_t> UserCharacterUseCase::GetEquipedList() const {
  List<uint32_t> uids;
  for (auto& hero : GetAllEntity()) uids.AddRange(hero->Equips);
  return uids;
}

List<Ref<DataCharacterAbility>> UserCharacterUseCase::GetAllCharacterAbilities() const {
  List<Ref<DataCharacterAbility>> abilities;
  // Each hero counts once, so that copies in older saves don't grant their abilities twice.
  for (auto& hero : GetEachOnce()) {
    auto row = HeroMaster::Get(hero->HeroId);
    if (row) abilities.AddRange(GrantedAbilities::ForAllHeroes(row->AbilityGroupId, hero->GrowLevel));
  }
  abilities.AddRange(New<UserPetUseCase>()->GetAllCharacterAbilities());
  return abilities;
}

uint32_t UserCharacterUseCase::AddCharacter(const Ref<UserCharacterEntity>& entity) {
  // The uid is written into the caller's own record, and must be set before the repository takes
  // its copy below.
  entity->Uid = _stores->Character()->NextUid();
  TellMove("heroes", 1);
  TellMove("hero growth", entity->GrowLevel);
  _stores->Character()->Set(entity);
  return entity->Uid;
}

void UserCharacterUseCase::Update(const Ref<UserCharacterModel>& model) {
  // Compares the objects and not just the uids: storing a copy would overwrite the record of the
  // hero in play with a state that lacks its changes. It reads InPlay directly, so that no hero is
  // built just for this test.
  if (auto& current = _stores->InPlay().Hero; current && model != current && model->Uid() == current->Uid()) {
    throw std::logic_error("this is a copy of the hero in play");
  }
  _stores->Character()->Set(model->ToEntity());
}

/// The one that a new player has.
Ref<UserCharacterEntity> UserCharacterUseCase::AddFirstHero() {
  auto start = StartUserMaster::Get("Default");
  auto equips = New<UserEquipUseCase>();
  // A weapon is generated only where none is found, so a player who lost the hero but still has
  // weapons gets no further one.
  if (!equips->GetTempModelByEquipSlot(E_EquipSlot::Weapon))
    equips->Add(EquipGenerateSystem::Generate(0, start->Weapon, 0));

  auto hero = New<UserCharacterEntity>();
  hero->HeroId = start->Hero;
  hero->Level = 1;
  hero->Equips = {0, 0, 0, 0, 0, 0};  // each slot takes the best piece that is there
  AddCharacter(hero);
  return hero;
}

void UserCharacterUseCase::ReplaceLostHero() {
  auto users = New<UserDataUseCase>();
  auto user = users->GetModel();
  auto isKnown = [](const Ref<UserCharacterEntity>& hero) { return bool(HeroMaster::Get(hero->HeroId)); };
  auto lost = _stores->Character()->Get(user->CurrentCharacterUid());
  if (lost && isKnown(lost)) return;
  auto heir = GetAllEntity().Find(isKnown);
  if (!heir) heir = AddFirstHero();

  if (lost) {
    // With the heir's uid, the changed record is written over that of the heir. If the lost hero
    // has uid 3 and the heir uid 7, record 7 then holds the heir's hero and grow level with the
    // level, loadout and picks of 3, while record 3 stays as it was.
    lost->Uid = heir->Uid;
    lost->HeroId = heir->HeroId;
    lost->GrowLevel = heir->GrowLevel;
    _stores->Character()->Set(lost);
  }
  // Reached also when the lost record is gone altogether; the heir then goes on with its own level
  // and loadout.
  user->ChangeCharacter(heir->Uid);
  users->Update(user);
}

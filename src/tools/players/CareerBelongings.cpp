/*
 * Gives the sample player equipment, runes, heroes, pets and skills, and puts them to use. The
 * methods mostly grant rows of the tables, read the owned models back, level them, write each one
 * through its use case, and fill the slots of `_hero` or `_user`. They choose from what is held at
 * that moment, so collecting comes before wearing, and wearing before refining.
 */
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "tools/players/Career.h"

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipSkillTree.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "master/companion/PetMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/item/EquipMaster.h"

namespace {

bool IsRuneRow(const Ref<EquipMaster>& row) { return row->EquipType == ToText(E_EquipType::Rune); }

// A piece that is already at the level or above it stays as it is, and the cap of the piece wins
// over a higher wish.
void LevelPiece(UserEquipModel& piece, int32_t level) {
  while (piece.Level() < level && !piece.IsMaxLevel()) piece.LevelUp();
}

// Puts the caller's own list in order, although it comes in as const; the callers go on reading it
// afterwards. The minus turns the rising order around: -4 comes before -2, so grade 4 is ahead of
// grade 2.
void SortBestFirst(const List<Ref<UserEquipModel>>& pieces) {
  pieces.SortBy([](auto& piece) { return -piece->DataEquip()->Grade(); });
}

}  // namespace

void Career::CollectEquipment(int32_t pieces, int32_t highestGrade) {
  // Runes are kept in a store of their own and would not add to the pieces counted below.
  auto rows = EquipMaster::GetList().Where([&](auto& row) { return !IsRuneRow(row) && row->Grade <= highestGrade; });
  auto rewards = New<RewardUseCase>(_user, _hero);
  App::NewFlag()->NoteOnceAfter([&] {
    // The count of held pieces also picks the row, so the table is gone through in turn. With 3
    // held, 5 wanted and 2 rows, the new pieces come from rows 1 and 0. Nothing is added if enough
    // are held, and at least one row must fit the grade, or the remainder has no divisor.
    for (int32_t held = App::Repository()->Equip()->GetAll().Count(); held < pieces; ++held)
      rewards->Apply(E_ItemType::Equip, rows[held % rows.Count()]->id, 1, NextSeed());
  });
  Store();
}

void Career::WearBestEquipment(int32_t level) {
  auto equips = New<UserEquipUseCase>();
  for (int32_t i = 0; i < int32_t(E_EquipSlot::MaxSlot); ++i) {
    auto pieces = equips->GetAll(ConstExtension::ConvertEquipType(E_EquipSlot(i)));
    // With no piece of this type, the slot keeps what it has.
    if (pieces.empty()) continue;
    SortBestFirst(pieces);
    // Best means the highest grade; the level a piece already has does not count. Only this one
    // piece is levelled.
    LevelPiece(*pieces.First(), level);
    equips->Update(pieces.First());
    _hero->SetEquip(E_EquipSlot(i), pieces.First());
  }
  Store();
}

void Career::RefineWornEquipment(int32_t overLevel) {
  auto equips = New<UserEquipUseCase>();
  for (auto& piece : _hero->Equips()) {
    // An empty slot holds no piece.
    if (!piece) continue;
    auto tree = New<DataEquipSkillTree>(piece->DataEquip()->Master()->EquipSkillTree);
    // The skill is drawn from the table of the grade that the piece is about to reach, so the
    // table is looked up before the grade goes up. Each call of this method raises the piece by
    // one more grade.
    int32_t table = tree->GetSkillTable(piece->DataEquip()->Grade() + 1);
    piece->OverGradeUp(EquipGenerateSystem::GenerateSkills(table, 1, NextSeed()).First());
    // Starts from the level the piece has now, so only the missing steps are made.
    for (int32_t level = piece->OverLevel(); level < overLevel; ++level) piece->OverLevelUp(100);
    piece->SetLock(true);
    equips->Update(piece);
  }
  Store();
}

void Career::CollectRunes() {
  for (auto& row : EquipMaster::GetList().Where(IsRuneRow)) Grant(E_ItemType::Equip, row->id, 1);

  auto runes = New<UserEquipRuneUseCase>();
  auto owned = runes->GetAll();
  SortBestFirst(owned);
  for (int32_t slot = 0; slot < _hero->Runes().Count(); ++slot) {
    // The search begins at the best rune for every slot and passes over groups that the hero
    // already wears, so the next slot gets the best rune of another group.
    auto rune = owned.Find([&](auto& rune) { return !_hero->IsExistRuneByGroupId(rune->GroupIdForRune(), slot); });
    // With no rune left for this slot, there is none for the later ones either.
    if (!rune) break;
    // The first slot needs no opening. Each further one is opened just before its rune goes in,
    // and only if there is a rune for it.
    if (slot > 0) _user->AddRuneSlot();
    LevelPiece(*rune, rune->MaxLevel() / 2);
    runes->Update(rune);
    _hero->ChangeRune(slot, rune);
  }
  Store();
}

void Career::CollectHeroes(int32_t growLevel) {
  auto heroes = New<UserCharacterUseCase>();
  for (auto& row : HeroMaster::GetList()) {
    if (!heroes->IsExistCharacter(row->id)) Grant(E_ItemType::Character, row->id, 1);
  }
  // Read after the grants, so the new heroes are among them.
  for (auto& hero : heroes->GetAll()) {
    while (hero->GrowLevel() < growLevel && !hero->IsMaxGrowLevel()) hero->GrowLevelUp();
    heroes->Update(hero);
  }
}

void Career::CollectPets() {
  auto pets = New<UserPetUseCase>();
  int32_t slot = 0;
  for (auto& row : PetMaster::GetList()) {
    Grant(E_ItemType::Pet, row->id, 200);
    // Read after the grant, so that the 200 just given can go into its levels.
    auto pet = pets->GetModel(row->id);
    while (pet->CanLevelUp()) pet->LevelUp();
    pets->Update(pet);

    // Once the slots are full, the remaining pets are still granted and levelled, but not placed.
    // The order of the table decides which ones the hero takes along.
    if (slot == _hero->Pets().Count()) continue;
    if (slot > 0) _user->AddPetSlot();
    _hero->ChangePet(pet, slot++);
  }
  Store();
}

void Career::CollectSkills(int32_t highestGrade, int32_t cards, int32_t level) {
  for (auto& row : MainSkillMaster::By<&MainSkillMaster::Index>(0)) {
    if (row->Grade <= highestGrade) Grant(E_ItemType::Skill, row->Key, cards);
  }
  auto skills = New<UserMainSkillUseCase>();
  auto owned = skills->GetAll();
  for (auto& skill : owned) {
    while (skill->CanAwakening()) skill->Awakening();
    while (skill->Level() > 0 && skill->Level() < level && !skill->IsMaxLevel()) skill->LevelUp();
    skills->Update(skill);
  }

  // Sorted before it is split by kind, so each selection below has its highest grades first.
  owned.SortBy([](auto& skill) { return -skill->Data()->Grade(); });
  for (auto kind : {E_MainSkillSlot::Attack, E_MainSkillSlot::Support, E_MainSkillSlot::ActiveSkill}) {
    // A skill at level 0 is not put into a slot, just as it was not levelled above.
    auto fitting = owned.Where([&](auto& skill) { return skill->Level() > 0 && skill->Data()->SlotType() == kind; });
    // With 5 fitting skills and 3 slots, slots 0 to 2 are filled; with 2 skills, slots 0 and 1,
    // and the third is left alone.
    int32_t filled = std::min(fitting.Count(), _hero->DataCharacter()->GetMainSkillSlotCount(kind));
    for (int32_t slot = 0; slot < filled; ++slot) _user->SetMainSkill(kind, fitting[slot]->Id(), slot);
  }
  Store();
}

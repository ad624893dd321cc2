/*
 * Holds the hero in play: identity, experience, loadout and picks as its own fields, and a
 * `DataCharacterHero` built from them. `Reset` takes everything from a record, while `ChangeHero`
 * takes only the uid, growth and hero and keeps the rest. Both rebuild the data through
 * `InitializeData`, so the fields it reads must be set before. Level and growth steps update the
 * field, then the data, then send their event. `ToEntity` writes the fields back into a new
 * record.
 */
#include "domain/userdata/hero/UserCharacterModel.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/growth/LevelRefund.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_UnionTable.h"
#include "master/hero/HeroMaster.h"

namespace {

LevelTable HeroLevelCurve() {
  int32_t levels = GlobalConfigMaster::GetInt(E_GlobalConfig::MaxCharacterLevel);
  return LevelTable(App::LevelTable()->Get(E_UnionTable::CharacterLevel)->GetTotalTable(levels));
}

// Empty slots are dropped, so a position in the result doesn't tell the slot.
List<Ref<DataEquip>> PiecesIn(const UserCharacterModel::EquipSlots& slots) {
  List<Ref<DataEquip>> pieces;
  for (auto& slot : slots) {
    if (slot) pieces.Add(slot->DataEquip());
  }
  return pieces;
}

uint32_t UidInSlot(const Ref<UserEquipModel>& slot) { return slot ? slot->Uid() : 0; }

}  // namespace

UserCharacterModel::UserCharacterModel(const Ref<UserCharacterEntity>& entity, const EquipSlots& equips,
                                       const PetSlots& pets, const EquipSlots& runes, HeroAbilitySources sources)
    : _levelTable(HeroLevelCurve()) {
  Reset(entity, equips, pets, runes, std::move(sources));
}

void UserCharacterModel::Reset(const Ref<UserCharacterEntity>& entity, const EquipSlots& equips, const PetSlots& pets,
                               const EquipSlots& runes, HeroAbilitySources sources) {
  _uid = entity->Uid;
  _exp = entity->Exp;
  // The level comes from the experience set just above; the level in the record isn't read.
  _level = int32_t(GetLevelInfo().Level);
  _growLevel = entity->GrowLevel;
  _ascendTs = entity->AscendTs;
  _equips = equips.Copy();
  _runes = runes.Copy();
  _pets = pets.Copy();
  _userSelectAbilitySkills = entity->SelectAbilitySkills;
  _openRerolls = entity->OpenRerolls.Copy();
  _sources = std::move(sources);
  InitializeData(HeroMaster::Get(entity->HeroId));
}

void UserCharacterModel::InitializeData(const Ref<HeroMaster>& master) {
  InitializeSelectRandomAbility(_userSelectAbilitySkills);
  List<Ref<DataCharacterPet>> pets;
  for (auto& pet : _pets) {
    if (pet) pets.Add(pet->Data());
  }
  _dataCharacter =
      New<DataCharacterHero>(master, PiecesIn(_equips), pets, PiecesIn(_runes), _level, _growLevel, _sources);
  _dataCharacter->SetUid(_uid);
  // Any borrowed appearance ends here, so `ChangeHero` sets one only after this has run.
  _currentHeroId = master->id;
}

int32_t UserCharacterModel::HeroId() const { return _dataCharacter->Master()->id; }

int32_t UserCharacterModel::Grade() const { return _dataCharacter->Master()->Grade; }

Ref<UserCharacterEntity> UserCharacterModel::ToEntity() const {
  auto entity = New<UserCharacterEntity>();
  entity->Uid = _uid;
  entity->HeroId = HeroId();
  entity->Level = _level;
  entity->GrowLevel = _growLevel;
  entity->Exp = _exp;
  entity->AscendTs = _ascendTs;
  // `UidInSlot` gives 0 for an empty slot, so the saved list keeps its length and the others keep
  // their places.
  entity->Equips = _equips.Select(UidInSlot);
  entity->Pets = PetIds().Select([](int32_t id) { return uint32_t(id); });
  entity->Runes = _runes.Select(UidInSlot);
  entity->SelectAbilitySkills = _userSelectAbilitySkills.Copy();
  entity->OpenRerolls = _openRerolls.Copy();
  return entity;
}

void UserCharacterModel::ChangeHero(const Ref<UserCharacterEntity>& target,
                                    const Ref<UserCharacterEntity>& appearance) {
  _uid = target->Uid;
  // The same pieces go on to the next hero, so the levels added to their skills are taken back
  // before the new data is built from them.
  for (auto& piece : PiecesIn(_equips)) piece->ResetAddLevelForEquipSkill();
  for (auto& piece : PiecesIn(_runes)) piece->ResetAddLevelForEquipSkill();
  _growLevel = target->GrowLevel;

  InitializeData(HeroMaster::Get(target->HeroId));
  if (appearance) SetAppearance(appearance->HeroId);
  // The data object is new, so upgrades and main skills have to be applied again. The active
  // skills are handed to the AI only after that, and listeners hear of the change last.
  UpdateUpgradesFromStores();
  New<UserMainSkillUseCase>()->ApplyTo(Ref(this), PlaySession::CurrentUser());
  _dataCharacter->SetActiveSkillForAI(_dataCharacter->ActiveSkills());
  _subjectChangeHero.Send();
}

void UserCharacterModel::SetAppearance(int32_t heroId) {
  auto look = HeroMaster::Get(heroId);
  // An unknown hero id leaves the present look as it is.
  if (!look) return;
  _currentHeroId = heroId;
  _dataCharacter->SetAppearance(look);
}

void UserCharacterModel::UnAppearance() {
  _currentHeroId = HeroId();
  _dataCharacter->UnAppearance();
}

void UserCharacterModel::ResetForAscend() {
  // Experience has to go together with the level, because `Reset` derives the level from it.
  // Growth and loadout stay. Only the model's fields change here, not the data built from them.
  _exp = 0;
  _level = 1;
  _ascendTs = ProjectUtil::ConvertTickForFirebaseBug(App::Ntp()->UnixTimeMs());
  _userSelectAbilitySkills = {};
  _openRerolls = {};
  _sources.RandomPicks = {};
}

int32_t UserCharacterModel::MaxLevel() const { return _dataCharacter->MaxLevel(); }

bool UserCharacterModel::AddExp(int32_t exp) {
  if (IsMaxLevel()) return false;
  // The hero's own bonus comes on top: 100 experience with a bonus rate of 0.25 gives 125.
  int32_t gained = RoundEven(float(exp) * (1.0f + DataCharacterExtension::ConvertIntToRate(_dataCharacter->Exp())));
  // Added in 64 bits and held at the largest `uint32_t`, since a sum that wrapped round would
  // throw the hero back to a low level.
  _exp = uint32_t(std::min<int64_t>(int64_t(_exp) + gained, std::numeric_limits<uint32_t>::max()));
  auto reached = int32_t(GetLevelInfo().Level);
  _subjectExp.Send(exp);

  if (_level >= reached) return false;
  // One step at a time, so that each level sends its own event: from 4 to 7 listeners get 5, 6 and
  // 7. `LevelUp` stops at the cap even when the experience reaches further.
  for (int32_t level = _level; level < reached; ++level) LevelUp();
  return true;
}

void UserCharacterModel::SetExp(uint32_t exp) {
  uint32_t before = std::exchange(_exp, exp);
  // Unlike in `AddExp` the level may also fall, and it is set in one step without a level-up
  // event.
  _level = std::min(int32_t(GetLevelInfo().Level), MaxLevel());
  _dataCharacter->UpdateLevel(_level);
  // The unsigned difference wraps when experience falls, and the cast makes it negative again:
  // from 100 to 40 sends -60.
  _subjectExp.Send(int32_t(exp - before));
}

void UserCharacterModel::LevelUp() {
  if (IsMaxLevel()) return;
  _dataCharacter->UpdateLevel(++_level);
  _subjectLevelup.Send(_level);
}

bool UserCharacterModel::IsMaxGrowLevel() const {
  return _growLevel >= GlobalConfigMaster::GetInt(E_GlobalConfig::MaxGrowLevel);
}

void UserCharacterModel::GrowLevelUp() {
  if (IsMaxGrowLevel()) return;
  TellMove("hero growth", 1);
  // The data gets the new growth level before the main skills are applied again, and the event
  // follows both.
  _dataCharacter->UpdateGrowLevel(++_growLevel);
  // The slot that a level opens may hold a card from another hero's time.
  New<UserMainSkillUseCase>()->ApplyTo(Ref(this), PlaySession::CurrentUser());
  _subjectGrowLevelup.Send(_dataCharacter->HeroId(), _growLevel);
}

List<Ref<DataRewardItem>> UserCharacterModel::GetUsedItem() const {
  auto prices = New<DataPayGroup>(_dataCharacter->Master()->GrowPayGroupId);
  // Covers the prices from growth level 1 up to the present one, summed up into one list of
  // rewards.
  return ProjectUtil::Summed(RefundOfLevels(*prices, 1, _growLevel));
}

/*
 * Turns a card's key, awakening and level into abilities. Key and awakening choose a master row,
 * and that row's equip skills with a level become the abilities. Two sets stand side by side: the
 * card's own at its plain level, and the displayed one, which adds the levels from hero skills. A
 * change of level rebuilds both, a change of the added levels only the displayed one.
 */
#include "domain/data/skill/DataMainSkill.h"

#include "base/util/IconLoader.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/core/Format.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "master/text/Localize.h"

namespace {
// Takes the row with the highest Index that the awakening has reached: with rows 0, 2 and 5,
// awakening 3 gives row 2. Null where the key has no row that low.
Ref<MainSkillMaster> RowOfAwakening(int32_t key, int32_t awakenLevel) {
  Ref<MainSkillMaster> best;
  for (const auto& row : MainSkillMaster::By<&MainSkillMaster::Key>(key)) {
    if (row->Index <= awakenLevel && (!best || row->Index >= best->Index)) best = row;
  }
  return best;
}
}  // namespace

DataMainSkill::DataMainSkill(int32_t key, int32_t level, int32_t awakenLevel)
    : _key(key), _master(RowOfAwakening(key, awakenLevel)) {
  // Without a row the level stays 0 and no ability is made, so the getters must cope with a null
  // row.
  if (!_master) return;
  _slotType = ParseEnum<E_MainSkillSlot>(_master->SkillSlot);
  UpdateLevel(level, awakenLevel);
}

int32_t DataMainSkill::Id() const { return _master ? _master->Key : 0; }
int32_t DataMainSkill::Grade() const { return _master ? _master->Grade : 0; }
std::string DataMainSkill::Icon() const { return _master ? _master->Icon : ""; }

void DataMainSkill::UpdateLevel(int32_t level, int32_t awakenLevel) {
  _level = level;
  _awakenLevel = awakenLevel;
  auto row = RowOfAwakening(Id(), awakenLevel);
  if (!row) return;
  // Has to come before the abilities are made, since MakeAbility reads key and icon from _master.
  _master = row;
  auto ability = MakeAbility(row->EquipSkill, level);
  if (!ability) return;
  _ability = ability;
  _haveSkills = MakeHaveSkills(level);
  InitDesc();
}

void DataMainSkill::SetAddLevelByHeroSkill(int32_t level) {
  _addLevelByHeroSkill = level;
  InitDesc();
}

// A card of level 10 with 3 added levels is displayed at 13, while Ability() stays at 10.
void DataMainSkill::InitDesc() {
  int32_t level = _level + _addLevelByHeroSkill;
  auto ability = _master ? MakeAbility(_master->EquipSkill, level) : nullptr;
  if (!ability) return;
  _displayAbility = ability;
  _displayHaveSkills = MakeHaveSkills(level);
}

// Needs _master, even for the skills gained by owning the card: each ability carries the card's
// key and icon, not its own.
Ref<DataCharacterAbility> DataMainSkill::MakeAbility(int32_t equipSkill, int32_t level) const {
  auto row = EquipSkillMaster::Get(equipSkill);
  if (!row) return nullptr;
  auto ability = New<DataCharacterAbility>(row, 0, level, 0, 0, _awakenLevel);
  ability->SetMainSkillId(_master->Key);
  ability->SetCustonIcon(_master->Icon);
  return ability;
}

AbilityList DataMainSkill::MakeHaveSkills(int32_t level) const {
  AbilityList skills;
  for (int32_t id : {_master->HaveSkill1, _master->HaveSkill2, _master->HaveSkill3})
    TryAddEquipSkill(skills, id, level);
  return skills;
}

// An id below 1 marks an unused place in the row. Add works on the const list, so the caller's
// list grows.
void DataMainSkill::TryAddEquipSkill(const AbilityList& list, int32_t equipSkill, int32_t level) const {
  if (equipSkill < 1) return;
  if (auto ability = MakeAbility(equipSkill, level)) list.Add(ability);
}

std::string DataMainSkill::Name() const {
  if (!_master) return "Unknown_" + std::to_string(_key);
  return _displayAbility ? _displayAbility->Name() : "";
}

std::string DataMainSkill::Desc() const { return _displayAbility ? _displayAbility->DescDetailForMainSkill() : ""; }

std::string DataMainSkill::GetNameWithColor() const {
  std::string color = GlobalConfigMaster::GetString("EquipGradeColor_" + std::to_string(Grade()), "#ffffffff");
  return Format("<color={0}>[{1}]</color>", color, Name());
}

List<std::string> DataMainSkill::GetAwakenInfos() const {
  constexpr std::string_view none = "None";
  std::string slotKey = _master->SkillSlot + "AwakeInfo";
  int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::SkillAwakeningMaxLevel);
  List<std::string> lines;
  for (int32_t awakening = 1; awakening <= count; ++awakening) {
    // "None" as the default tells a missing text from a present one. For key 12 and awakening 2
    // the card's own "AwakeInfo_12_2" comes first, then the slot's numbered text, then the slot's
    // general one.
    std::string line = Localize::Get(Format("AwakeInfo_{0}_{1}", _master->Key, awakening), none);
    if (line == none) line = Localize::Get(Format("{0}_{1}", slotKey, awakening), none);
    lines.Add(line == none ? Localize::Get(slotKey) : line);
  }
  return lines;
}

const Ref<IconLoader>& DataMainSkill::IconLoader() const {
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

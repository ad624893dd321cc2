/*
 * Holds an ability's state and has its texts written on demand. `Init` ends in `UpdateLevel`,
 * which notes the level and rune flag to show and throws the cached texts away; the next getter
 * that needs them makes `Texts` write them anew through `AbilityTexts::Write`. The longer
 * descriptions are then joined from those pieces at each call. A change that bypasses
 * `UpdateLevel`, such as `ResetLevelByHeroSkill`, doesn't reach the texts until the next one.
 */
#include "domain/data/ability/DataCharacterAbility.h"

#include "base/util/IconLoader.h"
#include "domain/data/ability/AbilityTexts.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/skill/ValueMarks.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/text/Localize.h"

namespace {
// Getters that return a reference need a string that outlives the call when there is no row.
const std::string noAbilityText;

std::string AsGrowingValue(const std::string& value) {
  return Localize::GetWithArgs(E_Localize::MainSkillValueFormat, value);
}
}  // namespace

DataCharacterAbility::DataCharacterAbility(const Ref<EquipSkillMaster>& master, int32_t userValue, int32_t level,
                                           int32_t rubyLevel, int32_t equipLevel, int32_t awakenLevel) {
  Init(master, level, userValue, rubyLevel, equipLevel, awakenLevel);
}

DataCharacterAbility::DataCharacterAbility(const Ref<UserEquipSkill>& skill) {
  auto master = EquipSkillMaster::Get(skill->SkillId);
  // Leaves id and roll at 0, since nothing is taken from the save before the row is found.
  if (!master) return;
  _isLock = skill->IsLock == 1;
  Init(master, 1, skill->SkillValue, 0, 0, 1);
  _gradeForVarkelAbility = skill->Grade;
}

DataCharacterAbility::~DataCharacterAbility() = default;

Ref<DataCharacterAbility> DataCharacterAbility::Create(int32_t equipSkillId, int32_t userValue) {
  auto master = EquipSkillMaster::Get(equipSkillId);
  return master ? New<DataCharacterAbility>(master, userValue, 1, 0, 0, 1) : nullptr;
}

// Can be called again on a used object: a custom icon is dropped, while the levels added by hero
// skills stay and count on top of the new base.
void DataCharacterAbility::Init(const Ref<EquipSkillMaster>& master, int32_t level, int32_t userValue,
                                int32_t rubyLevel, int32_t equipLevel, int32_t awakenLevel) {
  _master = master;
  _equipSkillId = master->id;
  _skillType = ConstExtension::ConvertAbilitySkillType(master->SkillType);
  _isHideMeter = master->HideDamageMeter == 1;
  _customIcon.reset();
  _userValue = userValue;
  _rubyLevel = rubyLevel;
  _equipLevel = equipLevel;
  _awakenLevel = awakenLevel;
  UpdateLevel(level);
}

Ref<UserEquipSkill> DataCharacterAbility::ToUserEquipSkill() const {
  auto skill = New<UserEquipSkill>();
  skill->SkillId = _equipSkillId;
  skill->SkillValue = _userValue;
  skill->IsLock = _isLock;
  return skill;
}

const std::string& DataCharacterAbility::SkillId() const { return _master ? _master->SkillId : noAbilityText; }

// Base 3 with 2 added is shown as 5. The sum is stored, so that a later reset of the added levels
// doesn't change texts that are still to be written.
void DataCharacterAbility::UpdateLevel(int32_t baseLevel) {
  _level = baseLevel;
  _shownLevel = Level();
  _isShownAsRune = _isRuneAbility;
  _isPointHidden = false;
  _texts.reset();
}

// Replaces the earlier addition and keeps the base: base 3 with 2 is level 5, and a later call
// with 4 makes it 7, not 9.
void DataCharacterAbility::SetAddLevelByHeroSkill(int32_t level) {
  _addLevelForEquipSkill = level;
  UpdateLevel(_level);
}

Ref<DataEquip> DataCharacterAbility::DataEquip() const { return Ref<::DataEquip>(_equip.get()); }
void DataCharacterAbility::SetDataEquip(const Ref<::DataEquip>& equip) { _equip = equip; }

void DataCharacterAbility::SetLinkEquip(const Ref<::DataEquip>& equip, bool isOverSkill, int32_t skillIndex) {
  _equip = equip;
  _isOverSkill = isOverSkill;
  _skillIndex = skillIndex;
  // Must be set before `UpdateLevel`, which copies it for the texts. A null piece clears it.
  _isRuneAbility = equip && equip->EquipType() == E_EquipType::Rune;
  if (_isRuneAbility) UpdateLevel(_level);
}

void DataCharacterAbility::SetMainSkillId(int32_t id) {
  _idForMainSkill = id;
  _isMainSkill = true;
}

bool DataCharacterAbility::IsActiveSKill() const {
  auto skill = _skillType == E_AbilitySkillType::HeroSkill ? HeroSkillMaster::Get(SkillId()) : nullptr;
  return skill && skill->SkillType == "ActiveSkillAdd";
}

const std::string& DataCharacterAbility::Icon() const {
  if (_customIcon) return *_customIcon;
  return _master ? _master->Icon : noAbilityText;
}

// Made at the first call; later calls return the same one.
const Ref<IconLoader>& DataCharacterAbility::IconLoader() const {
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

// A switch of language also makes the cached texts stale. They are rewritten from the noted level
// and rune flag, so they tell the same values as before.
AbilityTexts& DataCharacterAbility::Texts() const {
  if (_texts && _texts->Language == Localize::Language()) return *_texts;
  AbilityTexts::Values values{_userValue, _level, _shownLevel, _awakenLevel, _isShownAsRune};
  _texts = std::make_unique<AbilityTexts>(_master ? AbilityTexts::Write(*_master, values) : AbilityTexts{});
  return *_texts;
}

std::string DataCharacterAbility::Name() const { return Texts().Name; }
std::string DataCharacterAbility::Desc() const { return Texts().Desc; }
std::string DataCharacterAbility::DescHeader() const { return Texts().Header; }
std::string DataCharacterAbility::DescPoint() const { return _isPointHidden ? "" : Texts().Point; }
std::string DataCharacterAbility::DescPointEx() const { return Texts().PointEx; }
std::string DataCharacterAbility::TextProperties() const { return Texts().Properties; }
// Lasts until the texts are written anew, after `UpdateLevel` or a change of language.
void DataCharacterAbility::SetTextProperties(std::string text) { Texts().Properties = std::move(text); }
// Hides the value until the next `UpdateLevel`; the cached texts themselves stay.
void DataCharacterAbility::ClearDescPointForDisplay() { _isPointHidden = true; }

std::string DataCharacterAbility::DescResult() const {
  std::string point = DescPoint();
  return point.empty() ? Desc() : Desc() + " " + point;
}

std::string DataCharacterAbility::DescResultForMainSkill() const {
  std::string point = DescPoint();
  return point.empty() ? Desc() : Desc() + " " + AsGrowingValue(point);
}

std::string DataCharacterAbility::DescDetailForRandomAbility() const {
  return IsActiveSKill() ? Desc() : DescHeader() + "\n" + ValueMarks::WithoutBrackets(Desc());
}

std::string DataCharacterAbility::DescDetailForRandomAbilityResultOnly() const {
  return IsActiveSKill() ? Desc() : DescHeader() + "\n" + ValueMarks::WithoutMarks(Desc());
}

// An active skill's description stands alone. Otherwise the value is formatted into a description
// that contains a brace, and is put behind one that doesn't.
std::string DataCharacterAbility::DescDetailForMainSkill() const {
  std::string desc = Desc();
  if (IsActiveSKill()) return desc;
  std::string value = AsGrowingValue(DescPoint());
  return DescHeader() + "\n" + (desc.contains('{') ? Localize::WithArgs(desc, value) : desc + " " + value);
}

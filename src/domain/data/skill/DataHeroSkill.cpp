/*
 * Gives a passive skill its value, level and key, depending on whether it comes from equipment, a
 * pet, an ability or a plain level. The constructors fix a pure value, which SetLinkAbility may
 * replace, and SkillValue lays the bonuses of properties and linked hero over it on each call.
 * Custom properties join those of the row, and each change to them hands the whole list to
 * _bonuses again. The keys follow the same links, so they are settled only once these are set.
 */
#include "domain/data/skill/DataHeroSkill.h"

#include <algorithm>

#include "base/util/IconLoader.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/RuneRule.h"
#include "domain/ports/ISkillOwner.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/EquipEnums.h"
#include "master/hero/SkillPropertyMaster.h"

// The constructors below that take a row start from this one, so the row's properties reach
// _bonuses whatever the skill comes from.
DataHeroSkill::DataHeroSkill(const Ref<HeroSkillMaster>& master)
    : _master(master), _skillType(ParseEnum<E_HeroSkillType>(master->SkillType)) {
  _bonuses.SetProperties(SkillPropertyMaster::By<&SkillPropertyMaster::GroupId>(master->Property));
}

DataHeroSkill::DataHeroSkill(const Ref<HeroSkillMaster>& master, int32_t level, int32_t userValue)
    : DataHeroSkill(master) {
  _level = level;
  _skillValuePure = master->GetSkillValue(userValue) + GainAtLevel(master->AddSkillByLevel, level);
}

DataHeroSkill::DataHeroSkill(const Ref<HeroSkillMaster>& master, const Ref<DataEquip>& linkEquip, bool isOverSkill,
                             int32_t userValue, int32_t skillIndex)
    : DataHeroSkill(master) {
  _userValue = userValue;
  _skillValuePure = master->GetSkillValue(userValue);
  bool isOfRune = linkEquip && linkEquip->EquipType() == E_EquipType::Rune;
  // Runes multiply the value by their level: 40 at level 5 gives 200. Status skills are left out,
  // and so is everything while DoRuneSkillsGrow says no.
  if (isOfRune && _skillType != E_HeroSkillType::Status && DoRuneSkillsGrow()) {
    _level = linkEquip->Level();
    _skillValuePure *= _level;
  }
  _linkedEquip = linkEquip;
  _isOverSkill = isOverSkill;
  _skillIndex = skillIndex;
}

DataHeroSkill::DataHeroSkill(const Ref<HeroSkillMaster>& master, const Ref<DataCharacterPet>& linkPet)
    : DataHeroSkill(master) {
  _skillValuePure = master->SkillValue;
  _linkedPet = linkPet;
}

// Starts from a full copy, then drops what belongs to one place of use: merges, main skill, hero,
// icon loader and custom properties. Links to equipment, pet and ability stay, so the copy keeps
// its key.
DataHeroSkill::DataHeroSkill(const Ref<DataHeroSkill>& target) : DataHeroSkill(*target) {
  _mergeCount = 0;
  _linkMainSkillId = 0;
  _bonuses.HeroData = nullptr;
  _iconLoader = nullptr;
  ClearCustomProperty();
}

Ref<DataHeroSkill> DataHeroSkill::Copy() { return New<DataHeroSkill>(Ref(this)); }

const Ref<IconLoader>& DataHeroSkill::IconLoader() const {
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

bool DataHeroSkill::ChangesMissiles() const {
  return _skillType == E_HeroSkillType::Missile || _skillType == E_HeroSkillType::MissileAndStatus;
}

int32_t DataHeroSkill::SkillValue() const {
  int32_t bonus = _bonuses.PowerUp();
  if (LinkHero() && _linkedAbility) {
    // The hero's bonus for the ability's family is added to that of the properties before the
    // value is raised, so the two don't multiply.
    bonus += LinkHero()->GetRandomSkillPowerUp(_linkedAbility->ConvertRandomAbilityIdGroup());
  }
  if (bonus != 0) return _bonuses.Raise(_skillValuePure, bonus, _master->BalanceRate);
  // Without a bonus the balance rate still has to be applied here: 400 at a rate of 800 becomes
  // 320.
  return _bonuses.IsBalanced(_master->BalanceRate) ? PerMille(_master->BalanceRate, _skillValuePure) : _skillValuePure;
}

int32_t DataHeroSkill::CooltimeReduceBySkillProperty() const {
  if (!LinkHero() || !_linkedAbility) return _bonuses.CooltimeReduce();
  int32_t family = _linkedAbility->ConvertRandomAbilityIdGroup();
  // The family's reduction goes in as an argument, so that _bonuses works out one total from both
  // sources.
  return _bonuses.CooltimeReduce(LinkHero()->GetRandomSkillCooltimeReduce(family));
}

List<Ref<SkillPropertyMaster>> DataHeroSkill::SkillPropertyMasters() const {
  // The copy is needed because the list belongs to the table, and adding to it would change every
  // skill of that property group.
  auto properties = SkillPropertyMaster::By<&SkillPropertyMaster::GroupId>(_master->Property).Copy();
  for (const auto& custom : _customProperties) properties.Add(custom);
  return properties;
}

List<Ref<SkillPropertyMaster>> DataHeroSkill::CustomSkillPropertyMasters() const {
  return List<Ref<SkillPropertyMaster>>(_customProperties);
}

void DataHeroSkill::SetCustomSkillPropertyMasters(const List<Ref<SkillPropertyMaster>>& properties) {
  _customProperties.clear();
  for (const auto& property : properties) _customProperties.push_back(property);
  // _bonuses gets the row's properties together with the custom ones, since the custom list alone
  // would drop the row's.
  _bonuses.SetProperties(SkillPropertyMasters());
}

void DataHeroSkill::SetCustomProperty(const std::string& property) {
  // Only custom properties are compared, so one that the row already has can still be added once.
  if (std::ranges::any_of(_customProperties, [&](const auto& row) { return row->SkillType == property; })) return;
  // The new row carries nothing but its type; the other fields keep their defaults.
  _customProperties.emplace_back(New<SkillPropertyMaster>())->SkillType = property;
  _bonuses.SetProperties(SkillPropertyMasters());
}

void DataHeroSkill::ClearCustomProperty() {
  if (!_customProperties.empty()) SetCustomSkillPropertyMasters({});
}

// The first link that is set decides: equipment, then pet, then an ability with a group key, and
// last the skill itself.
std::string DataHeroSkill::GetKey() const {
  if (_linkedEquip) {
    // Several over skills on one piece get keys of their own only while the config value isn't 0.
    // Row 12 on equipment 345 at index 2 gives DataHeroSkill12:345Over2, otherwise
    // DataHeroSkill12:345.
    bool isApart = _isOverSkill && GlobalConfigMaster::GetInt(E_GlobalConfig::OverSkillBugfix) != 0;
    std::string suffix = isApart ? "Over" + std::to_string(_skillIndex) : "";
    return Format("DataHeroSkill{0}:{1}{2}", _master->id, _linkedEquip->Master()->id, suffix);
  }
  if (_linkedPet) return Format("DataHeroSkill{0}:{1}", _master->id, _linkedPet->Id());
  if (_linkedAbility && _linkedAbility->IsGroupKey()) {
    return Format("DataHeroSkill{0}", _linkedAbility->ConvertRandomAbilityIdGroup());
  }
  return SelfKey();
}

// Takes the links in the same order as GetKey, but counts the index of an over skill whatever the
// config says: row 12 on equipment 345 at index 2 gives 200,345,012.
int32_t DataHeroSkill::GetKeyInt() const {
  if (_linkedEquip) {
    return (_isOverSkill ? _skillIndex * 100'000'000 : 0) + _master->id + 1000 * _linkedEquip->Master()->id;
  }
  if (_linkedPet) return _master->id + 1000 * _linkedPet->Id();
  if (_linkedAbility && _linkedAbility->IsGroupKey()) return _linkedAbility->ConvertRandomAbilityIdGroup();
  return _master->id;
}

void DataHeroSkill::Merge(const Ref<DataHeroSkill>& target) {
  _level += target->Level();
  // Level 4 merged with level 3 under a maximum of 5 gives 5. A row whose maximum is 0 still
  // leaves level 1. Only level and merge count change; the pure value isn't computed anew.
  if (_level > _master->MaxLevel) _level = std::max(_master->MaxLevel, 1);
  ++_mergeCount;
}

void DataHeroSkill::DeMerge(const Ref<DataHeroSkill>& target) {
  // The level stays at 1 or more: 3 less 5 gives 1.
  _level = std::max(_level - target->Level(), 1);
  --_mergeCount;
}

// Null for a missing ability and for one that isn't a passive hero skill, which lets Of return
// null without checks of its own.
Ref<HeroSkillMaster> DataHeroSkill::RowOf(const Ref<DataCharacterAbility>& ability) {
  const bool isPassive = ability && ability->SkillType() == E_AbilitySkillType::HeroSkill;
  return isPassive ? HeroSkillMaster::Get(ability->SkillId()) : nullptr;
}

Ref<DataHeroSkill> DataHeroSkill::Of(const Ref<DataCharacterAbility>& ability, const Ref<DataEquip>& linkEquip) {
  auto row = RowOf(ability);
  if (!row) return nullptr;
  auto skill = New<DataHeroSkill>(row, linkEquip, ability->IsOverSkill(), ability->UserValue(), ability->SkillIndex());
  skill->SetEquipSkillId(ability->EquipSkillId());
  // Must follow the constructor, because for a main skill it replaces the pure value set there.
  skill->SetLinkAbility(ability);
  return skill;
}

void DataHeroSkill::SetLinkAbility(const Ref<DataCharacterAbility>& ability) {
  bool isOfCard = ability && ability->IsMainSkill();
  _linkedAbility = ability;
  // -1 marks a skill that comes from no main skill; a null ability gives the same.
  _linkMainSkillId = isOfCard ? ability->IdForMainSKill() : -1;
  // For a main skill the value follows the ability's level and leaves out the user value and any
  // rune growth. For others the constructor's value stands.
  if (isOfCard) _skillValuePure = _master->SkillValue + GainAtLevel(_master->AddSkillByLevel, ability->Level());
}

int32_t DataHeroSkill::ConvertRandomAbilityIdGroup() const {
  // Rounds down to the first id of the family: were the family size 100, 1234 would give 1200.
  return _equipSkillIdForFindKey - _equipSkillIdForFindKey % DataCharacterAbility::FamilySize;
}

// A copied skill starts without a hero and has to be linked here before the hero's bonuses count
// for it.
void DataHeroSkill::SetLink(const Ref<DataCharacterHero>& hero) { _bonuses.HeroData = hero; }

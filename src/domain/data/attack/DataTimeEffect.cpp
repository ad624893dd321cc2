/*
 * Works out how strong a timed effect is, how long it lasts, how likely it lands and what it
 * stacks with. The constructor from a passive skill runs the one from a table row first, then adds
 * the skill's ability and index and may replace the value. Links set later still count, since the
 * key is put together at each call.
 */
#include "domain/data/attack/DataTimeEffect.h"

#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "engine/core/Format.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/EquipEnums.h"

namespace {
Ref<TimeEffectMaster> EffectRowOf(const DataHeroSkill& heroSkill, const std::string& skillId) {
  return TimeEffectMaster::Get(skillId.empty() ? heroSkill.SkillId() : skillId);
}
}  // namespace

DataTimeEffect::DataTimeEffect(Ref<TimeEffectMaster> master, int32_t level, const Ref<DataEquip>& linkedEquip,
                               int32_t userValue)
    : _master(std::move(master)),
      _effectType(ParseEnum<E_TimeEffect>(_master->SkillType)),
      _attachPosition(ParseEnum<E_CharacterPosition>(_master->AttachPosition)),
      _level(level),
      _userValue(userValue) {
  SetLinkEquip(linkedEquip);
  // Has to come before the time, which may be derived from it. A step of 10 at level 3 adds 20.
  _skillValue = _master->GetSkillValue(userValue) + GainAtLevel(_master->AddSkillValueByLevel, level);
  // A row marked this way takes its duration from the value, in milliseconds: 2500 gives 2.5 s.
  // Otherwise 3 s with a step of 0.5 s last 4 s at level 3, and level 0 counts as level 1.
  _time = _master->SkillTypeParam == "ConvertSkillToTime"
              ? DataCharacterExtension::ConvertIntToTime(_skillValue)
              : _master->Time + _master->AddTimeByLevel * float(std::max(level - 1, 0));
}

DataTimeEffect::DataTimeEffect(const Ref<DataHeroSkill>& heroSkill, const std::string& skillId)
    : DataTimeEffect(EffectRowOf(*heroSkill, skillId), heroSkill->Level(), heroSkill->LinkedEquip(),
                     heroSkill->UserValue()) {
  _linkedAbility = heroSkill->LinkedAbility();
  _isOverSkill = heroSkill->IsOverSkill();
  _skillIndex = heroSkill->SkillIndex();

  bool isOfRune = _linkedEquip && _linkedEquip->EquipType() == E_EquipType::Rune;
  // In this mode a rune's value is multiplied by the level instead of raised by a step: 40 at
  // level 3 gives 120. The time stays as the first constructor set it.
  if (isOfRune && GlobalConfigMaster::GetInt(E_GlobalConfig::RuneHeroSkillSystem) == 1) {
    _skillValue = GetSkillValueByRune(_master, _userValue, _level);
  }
}

Ref<DataTimeEffect> DataTimeEffect::TryCreate(const Ref<DataHeroSkill>& heroSkill, const std::string& skillId) {
  // The row is looked up beforehand because the constructor reads it unchecked.
  return EffectRowOf(*heroSkill, skillId) ? New<DataTimeEffect>(heroSkill, skillId) : nullptr;
}

int32_t DataTimeEffect::GetSkillValueByRune(const Ref<TimeEffectMaster>& master, int32_t userValue, int32_t level) {
  return level * master->GetSkillValue(userValue);
}

int32_t DataTimeEffect::MaxOverlap() const { return _master->IsOverlap; }

int32_t DataTimeEffect::GetProb(const Ref<DataCharacterEnemy>& enemy) const {
  return enemy && enemy->Grade() == E_EnemyGrade::Boss ? _master->ProbForBoss : _master->Prob;
}

Ref<DataTimeEffect> DataTimeEffect::Against(const Ref<DataCharacterEnemy>& enemy) {
  const bool isBoss = enemy && enemy->Grade() == E_EnemyGrade::Boss;
  // Returns this very object, not a copy, where no boss value applies. The test of `SkillValue`
  // also keeps the division below from dividing by zero.
  if (!isBoss || _master->SkillValueForBoss == 0 || _master->SkillValue == 0) return Ref(this);
  auto weaker = New<DataTimeEffect>(*this);
  // Scales the grown value by the row's ratio: 600 with 100 for bosses against 200 gives 300. The
  // product is taken in 64 bits so that it can't overflow, and fractions are dropped.
  weaker->_skillValue = int32_t(int64_t(_skillValue) * _master->SkillValueForBoss / _master->SkillValue);
  return weaker;
}

std::string DataTimeEffect::GetKey() const {
  // Equipment goes before a random ability, and that before a main skill; the row's id alone is
  // the last resort.
  if (_linkedEquipId) {
    bool isApart = _isOverSkill && GlobalConfigMaster::GetInt(E_GlobalConfig::OverSkillBugfix) != 0;
    return Format("DataTimeEffect{0}:{1}{2}", _master->id, *_linkedEquipId,
                  isApart ? Format("Over{0}", _skillIndex) : "");
  }
  if (_linkedAbility && _linkedAbility->IsRandomAbility()) {
    return Format("DataHeroSkill{0}", _linkedAbility->ConvertRandomAbilityIdGroup());
  }
  if (_linkMainSkillId < 1) return Format("DataTimeEffect{0}", _master->id);
  return Format("DataMainSkill{0}:{1}", _linkMainSkillId, _master->id);
}

Ref<DataEquip> DataTimeEffect::LinkedEquip() const { return Ref(_linkedEquip.get()); }

void DataTimeEffect::SetLinkEquip(const Ref<DataEquip>& equip) {
  _linkedEquip = equip;
  _linkedEquipId = equip ? std::optional(equip->Master()->id) : std::nullopt;
}

void DataTimeEffect::SetCustomValue(int64_t value) {
  _customValue = value;
  _isCustom = true;
}

void DataTimeEffect::SetParent(int64_t attack, E_Team team) {
  // A value from `SetCustomValue` survives this call, while one from `SetCustomValueByExternal` is
  // overwritten, as that setter leaves the flag alone.
  if (!_isCustom) _customValue = attack;
  _myTeam = team;
}

void DataTimeEffect::SetConditionPropertyForCC(const List<Ref<ConditionPropertyUp>>& properties) {
  _conditionProperties = properties.Copy();
}

/*
 * Works out what an active skill does at its level: its value, mana, cool-down, share of the
 * combat power and description. The constructor takes the cast from the row and then calls
 * UpdateLevel, which rebuilds the time effect and fixes the numbers for the description. Value,
 * mana and cool-down are computed on each call from the row and _bonuses, so they follow the
 * properties and the linked hero, while the description keeps to what InitDesc last stored.
 */
#include "domain/data/skill/DataHeroActiveSkill.h"

#include "base/util/IconLoader.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/ValueMarks.h"
#include "engine/core/Errors.h"
#include "engine/core/Format.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/E_Localize.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/text/Localize.h"

namespace {
Ref<DataTimeEffect> EffectAtLevel(const std::string& key, int32_t level) {
  auto row = key.empty() ? nullptr : TimeEffectMaster::Get(key);
  return row ? New<DataTimeEffect>(row, level, nullptr, 0) : nullptr;
}

// Numbers that grow with the level stand out by a format of their own.
std::string GrowingPercent(float percent) { return Localize::GetWithArgs(E_Localize::MainSkillPercentFormat, percent); }

std::string EffectValueText(const DataTimeEffect& effect) {
  // Skill values are in thousandths, so 125 shows as 12.5.
  float percent = float(effect.SkillValue()) * 0.1f;
  return effect.Master()->AddSkillValueByLevel < 1 ? Format("{0:N1}", percent) : GrowingPercent(percent);
}

std::string EffectTimeText(const DataTimeEffect& effect) {
  return effect.Master()->AddTimeByLevel > 0 ? Localize::GetWithArgs(E_Localize::MainSkillTimeFormat, effect.Time())
                                             : Format("{0:N1}", effect.Time());
}
}  // namespace

DataHeroActiveSkill::DataHeroActiveSkill(const Ref<HeroActiveSkillMaster>& master, int32_t level)
    : _master(master),
      _skillType(ParseEnum<E_ActiveSkillType>(master->SkillType)),
      _category(ParseEnum<E_ActiveSkillCategory>(master->Category)),
      _ownAttackType(E_HeroAttackType::Skill) {
  // _heroAttackType has no initial value of its own and gets its first one here, from
  // _ownAttackType.
  RestoreMissileScript();
  UpdateLevel(level);
}

Ref<DataHeroActiveSkill> DataHeroActiveSkill::CreateGrantedBy(const HeroSkillMaster& passive, int32_t level) {
  // The id stands in the table as text; one that is no number gives null, just like one without a
  // row.
  auto id = ParseInt32(passive.SkillId);
  auto row = id ? HeroActiveSkillMaster::Get(*id) : nullptr;
  if (!row) return nullptr;
  auto skill = New<DataHeroActiveSkill>(row, level);
  skill->SetSkillProperty(passive.Property);
  // This sets the skill's own type as well, so RestoreMissileScript later comes back to Normal.
  if (passive.Param2 == 1) skill->SetHeroAttackType(E_HeroAttackType::Normal);
  return skill;
}

bool DataHeroActiveSkill::CheckEnemyExist() const { return _skillType != E_ActiveSkillType::HoldHeal; }

void DataHeroActiveSkill::UpdateLevel(int32_t level) {
  _level = level;
  _timeEffect = EffectAtLevel(_master->TimeEffect, level);
  // The effect is a new object at each level and has to be told the main skill id again.
  if (_timeEffect) _timeEffect->SetMainSkillId(_idForMainSkill);
  InitDesc(level);
}

int32_t DataHeroActiveSkill::ValueAt(int32_t level) const {
  return _master->SkillValue + GainAtLevel(_master->AddSkillByLevel, level);
}

int32_t DataHeroActiveSkill::SkillValue() const {
  int32_t value = ValueAt(_level), bonus = _bonuses.PowerUp();
  if (_customDamage < 1) return _bonuses.Raise(value, bonus, _master->BalanceRate);
  // With exchanged damage the value is scaled first and the bonus comes on top, without the
  // balance rate: value 2000, custom damage 500 and bonus 200 give 1000 and then 1200.
  float custom = DataCharacterExtension::ConvertIntToRate(_customDamage) * float(value);
  return RoundEven(custom + custom * float(bonus) * 0.001f);
}

// A reduction of 200 thousandths takes 10 off a mana cost of 50 and leaves 40.
int32_t DataHeroActiveSkill::Mana() const { return _master->Mana - PerMille(_bonuses.ManaReduce(), _master->Mana); }

float DataHeroActiveSkill::Cooltime() const {
  float cooltime = _master->Cooltime;
  int32_t reduction = CooltimeReduceBySkillProperty();
  // Ten seconds with a reduction of 250 become 7.5. There is no lower bound here, so a reduction
  // of 1000 or more gives zero or less.
  return reduction > 0 ? cooltime - cooltime * float(reduction) * 0.001f : cooltime;
}

float DataHeroActiveSkill::SecondsBetweenCasts() const {
  float cooltime = Cooltime();
  // Stays above zero for any cool-down, because GetBattleRate divides by it.
  return cooltime > 0 ? cooltime : 0.2f;
}

int64_t DataHeroActiveSkill::GetBattleRate() const {
  auto hero = _bonuses.Hero();
  if (!hero) return 0;
  auto damage = float(_heroAttackType == E_HeroAttackType::Normal ? hero->Atk() : hero->AtkSkill());
  // A value of 0 leaves the plain attack in the estimate. With attack 1000, value 1500, five
  // seconds between casts and weight 500, the result is 1500 damage, 300 a second and 150
  // weighted.
  if (int32_t value = SkillValue()) damage *= DataCharacterExtension::ConvertIntToRate(value);
  float perSecond = damage / SecondsBetweenCasts();
  int32_t weight = _master->BattleRateWeight;
  // A weight below 1 means unweighted, not worthless.
  return RoundEven64(weight >= 1 ? perSecond * float(weight) * 0.001f : perSecond);
}

// damagePercent is in thousandths, and below 1 SkillValue ignores it. Without noMotion the present
// motion stays, even a 0 from an earlier change, until RestoreMissileScript takes it from the row
// again.
void DataHeroActiveSkill::ChangeMissileScript(const std::string& script, int32_t damagePercent,
                                              E_HeroAttackType attackType, bool noMotion) {
  if (!script.empty()) _missileScriptId = script;
  _heroAttackType = attackType;
  _customDamage = damagePercent;
  if (noMotion) _motionIndex = 0;
}

void DataHeroActiveSkill::RestoreMissileScript() {
  _missileScriptId = _master->MissileScript;
  _customDamage = 0;
  _heroAttackType = _ownAttackType;
  _motionIndex = _master->MotionIndex;
}

void DataHeroActiveSkill::SetMainSkillId(int32_t id) {
  // Kept as well as passed on, for the effects that UpdateLevel builds later.
  _idForMainSkill = id;
  if (_timeEffect) _timeEffect->SetMainSkillId(id);
}

void DataHeroActiveSkill::SetSkillProperty(int32_t groupId) {
  _skillPropertyMasters = SkillPropertyMaster::By<&SkillPropertyMaster::GroupId>(groupId);
  // Mana and cool-down follow at once, but the description shows the change only after another
  // InitDesc or UpdateLevel.
  _bonuses.SetProperties(_skillPropertyMasters);
}

void DataHeroActiveSkill::SetLinkHero(const Ref<DataCharacterHero>& hero) { _bonuses.HeroData = hero; }

const Ref<IconLoader>& DataHeroActiveSkill::IconLoader() const {
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

std::string DataHeroActiveSkill::Name() const { return Localize::GetName(_master); }

std::string DataHeroActiveSkill::Desc() const {
  // The described level may differ from the skill's own, as when a screen shows another level
  // through InitDesc.
  int32_t value = ValueAt(_described.Level);
  std::string desc;
  Guard([&] {
    desc = FillDesc(value);
    // A mark's factor multiplies the value: 0.5 with a value of 300 gives 15 percent.
    desc = ValueMarks::Fill(desc, [value](float factor) { return GrowingPercent(factor * float(value) * 0.1f); });
  });
  return desc;
}

/// {0} is the value, {1} mana, {2} the cool-down; value and time of up to two effects follow. A skill without a value
/// of its own has that of its first effect in {0}.
std::string DataHeroActiveSkill::FillDesc(int32_t value) const {
  std::vector<std::string> effects;
  for (const std::string* key : {&_master->TimeEffect, &_master->ParamString}) {
    auto effect = EffectAtLevel(*key, _described.Level);
    // Stops at the first gap, so the second effect counts only where the first exists and the
    // places of the arguments don't shift.
    if (!effect) break;
    effects.push_back(EffectValueText(*effect));
    effects.push_back(EffectTimeText(*effect));
  }
  bool isEffectOnly = value == 0 && !effects.empty();
  std::string first = isEffectOnly ? effects.front() : GrowingPercent(float(value) * 0.1f);

  std::vector<FormatArgument> arguments{first, _described.Mana, _described.Cooltime};
  // The flag adds 0 or 1, so an effect value already used in {0} isn't passed again. With a value
  // of its own the skill has the first effect's value in {3} and time in {4}; without one, that
  // time moves up to {3}.
  arguments.insert(arguments.end(), effects.begin() + isEffectOnly, effects.end());
  return Format(Localize::GetDesc(_master), std::span<const FormatArgument>(arguments));
}

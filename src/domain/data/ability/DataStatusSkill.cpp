/*
 * Works out how much a status bonus adds to a stat. A constructor fixes the value once, either by
 * adding steps or by multiplying with the level, and ReadKind then takes the unit and the kind
 * from the row's texts. The getters apply that unit to the base they are given, so one bonus can
 * serve stats of different sizes.
 */
#include "domain/data/ability/DataStatusSkill.h"

#include "domain/data/character/DataCharacterExtension.h"
#include "master/define/E_StatusSkillType.h"
#include "master/hero/StatusSkillMaster.h"

namespace {
/// Kinds whose text goes on with the name of a skill property: "PropertyUpFire".
constexpr std::pair<std::string_view, E_StatusSkillType> SkillTypePrefixes[] = {
    {"PropertyUp", E_StatusSkillType::PropertyUp},
    {"PropertyCooltime", E_StatusSkillType::PropertyCooltime},
    {"PropertyMana", E_StatusSkillType::PropertyMana}};
}  // namespace

DataStatusSkill::DataStatusSkill(const Ref<StatusSkillMaster>& master, int32_t level, int32_t userValue,
                                 int32_t awakenLevel)
    : _master(master),
      _level(level),
      _awakenLevel(awakenLevel),
      _skillValue(master->GetSkillValue(userValue) + GainAtLevel(master->AddSkillByLevel, level) +
                  GainAtLevel(master->AddSkillByAwaken, awakenLevel)) {
  ReadKind();
}

// A rolled value of 30 at level 4 gives 120, and level 0 gives 0. The awakening level is only
// stored and does not change the value.
DataStatusSkill::DataStatusSkill(std::string_view, const Ref<StatusSkillMaster>& master, int32_t level,
                                 int32_t userValue, int32_t awakenLevel)
    : _master(master), _level(level), _awakenLevel(awakenLevel), _skillValue(level * master->GetSkillValue(userValue)) {
  ReadKind();
}

void DataStatusSkill::ReadKind() {
  // Other texts leave the unit at Default, which the header sets.
  if (_master->Apply == "Percent") _applyType = ApplyType::Percent;
  if (_master->Apply == "Ten") _applyType = ApplyType::Ten;

  std::string_view type = _master->SkillType;
  for (auto [prefix, kind] : SkillTypePrefixes) {
    // "PropertyUpFire" matches "PropertyUp" and leaves "Fire" for the property. The return below
    // keeps the general parse from overwriting the kind.
    if (!type.starts_with(prefix)) continue;
    _skillType = kind;
    _property = SkillPropertyId(type.substr(prefix.size()));
    return;
  }
  _skillType = ParseEnum(type, E_StatusSkillType::ItemRange);
}

int64_t DataStatusSkill::GetSkillValue(int64_t base) const {
  switch (_applyType) {
    // A value of 250 on a base of 2000 adds 500 here, but 50 as Ten and a flat 250 as Default.
    case ApplyType::Percent: return PerMille(_skillValue, base);
    // The product is formed in 64 bits, as the base is, before it turns into a float.
    case ApplyType::Ten: return RoundEven64(float(base * _skillValue) * 0.0001f);
    default: return _skillValue;
  }
}

// The cast selects the 64-bit overload; without it the method would call itself.
int32_t DataStatusSkill::GetSkillValue(int32_t base) const { return RoundEven(float(GetSkillValue(int64_t(base)))); }
int32_t DataStatusSkill::GetSkillValue(float base) const { return RoundEven(GetSkillValueFloat(base)); }

float DataStatusSkill::GetSkillValueFloat(float base) const {
  switch (_applyType) {
    case ApplyType::Percent: return DataCharacterExtension::ConvertIntToRate(_skillValue) * base;
    case ApplyType::Ten: return float(_skillValue) * base * 0.0001f;
    default: return float(_skillValue);
  }
}

// The base plays no part, since a time bonus is a duration of its own. A Default value already
// counts as seconds, the other units are converted.
float DataStatusSkill::GetSkillValueTime(float) const {
  return _applyType == ApplyType::Default ? float(_skillValue) : DataCharacterExtension::ConvertIntToTime(_skillValue);
}

int32_t DataStatusSkill::GetPureSkillValue() const {
  // Brings ten-thousandths to thousandths: 250 becomes 25.
  return _applyType == ApplyType::Ten ? RoundEven(float(_skillValue) * 0.1f) : _skillValue;
}

DataStatusSkillGroup::DataStatusSkillGroup(const std::string& id)
    : _skills(StatusSkillMaster::By<&StatusSkillMaster::SkillId>(id)) {}

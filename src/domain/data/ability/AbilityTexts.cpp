/*
 * Turns one ability row and its levels into display texts by way of a writer that is used once.
 * `Write` first looks up the name, header and description, then `ShowValue` picks by skill type
 * where the number comes from and has it formatted into `Point`. Hero skills branch once more and
 * may also replace the name or fill values into the description. Where a branch leaves `Point`
 * empty, `Write` falls back to the bare roll.
 */
#include "domain/data/ability/AbilityTexts.h"

#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataDamageReduce.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/RuneRule.h"
#include "domain/data/skill/ValueMarks.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_Localize.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/hero/StatusSkillMaster.h"
#include "master/text/Localize.h"
#include "master/text/LocalizeMaster.h"

namespace {
/// Most texts of an ability are optional, so a missing one must not show its key.
std::string OptionalText(const std::string& key, const std::string& absent = "") {
  auto row = LocalizeMaster::Get(key);
  return row ? Localize::GetLocalizedText(row, Localize::Language()) : absent;
}

class AbilityTextWriter {
public:
  AbilityTextWriter(const EquipSkillMaster& row, const AbilityTexts::Values& values)
      : _row(row), _values(values), _pointFormat(OptionalText(row.DescPointKey)) {}

  // The texts are moved out at the end, so a writer serves for one call. The description must be
  // set before `ShowValue`, because hero skills replace it or fill its marks.
  AbilityTexts Write() && {
    _texts.Language = Localize::Language();
    _texts.Name = OptionalText(_row.Name + "_Name", " ");
    _texts.Header = OptionalText(_row.Name + "_Desc");
    _texts.Desc = OptionalText(_row.DescKey, _row.Desc);
    ShowValue();
    if (_texts.Point.empty()) Show(_values.UserValue);
    return std::move(_texts);
  }

private:
  // The row scales the value before it is formatted: 250 with a multiplier of 0.1 reads as 25.
  // Further arguments go into the format unscaled.
  template <class... More>
  std::string PointText(float value, More... more) const {
    return Localize::WithArgs(_pointFormat, value * _row.DescPointMultiply, more...);
  }
  void Show(int32_t value) { _texts.Point = PointText(float(value)); }
  bool GrowsWithRune() const { return _values.IsRune && DoRuneSkillsGrow(); }

  void ShowValue() {
    using enum E_AbilitySkillType;
    switch (ConstExtension::ConvertAbilitySkillType(_row.SkillType)) {
      case Status: return ShowStatus();
      case StatusByLevel:
      case StatusByRubyLevel:
      case StatusByEquipLevel:
      case StatusByRubyLevelAverage:
      case StatusByEquipLevelAverage: return ShowStatusForEachLevel();
      case HeroSkill: return ShowHeroSkill();
      case MonsterDamageBonus: return ShowDamageBonus();
      case DamageReduce: return ShowDamageReduce();
      // Sets nothing, so `Write` shows the roll alone, without the level.
      case StartRandomAbility: return;
      // A roll of 30 at level 2 gives 60, before the row's multiplier.
      default: return Show(_values.UserValue * _values.Level);
    }
  }

  Ref<StatusSkillMaster> FirstStatusRow() const {
    auto rows = DataStatusSkillGroup(_row.SkillId).Skills();
    return rows.empty() ? nullptr : rows.First();
  }

  void ShowStatus() {
    auto row = FirstStatusRow();
    if (!row) return;
    auto skill = _values.IsRune ? DataStatusSkill("Rune", row, _values.Level, _values.UserValue, _values.AwakenLevel)
                                : DataStatusSkill(row, _values.Level, _values.UserValue, _values.AwakenLevel);
    Show(skill.SkillValue());
  }

  // Multiplies by the base level, so levels added by hero skills don't count: with base 3 and 2
  // added, the factor is 3.
  void ShowStatusForEachLevel() {
    auto row = FirstStatusRow();
    if (row) _texts.Point = PointText(row->GetSkillValueFloat(_values.UserValue) * float(_values.BaseLevel));
  }

  void ShowDamageBonus() {
    auto row = MonsterDamageBonusMaster::Get(_row.SkillId);
    if (!row) return;
    DataMonsterDamageBonus bonus(nullptr, _values.Level, _values.UserValue, _values.AwakenLevel, "");
    bonus.Init(row, _values.UserValue, _values.Level, _values.AwakenLevel, _values.IsRune);
    Show(bonus.SkillValue());
  }

  void ShowDamageReduce() {
    DataDamageReduceGroup group(_row.SkillId, _values.UserValue, _values.Level, _values.AwakenLevel);
    if (!group.Datas().empty()) Show(group.Datas().First()->SkillValue());
  }

  void ShowHeroSkill() {
    auto skill = HeroSkillMaster::Get(_row.SkillId);
    if (!skill) {
      // Being non-empty, this also keeps `Write` from showing the roll instead.
      _texts.Point = "Error";
      return;
    }
    NameProperties(*skill);
    if (skill->SkillType == "ActiveSkillAdd") return DescribeActiveSkill(*skill);
    if (skill->SkillType == "Missile") return ShowMissileSkill(skill);
    if (skill->SkillType.contains("TimeEffect")) return ShowTimeEffect(*skill);
    ShowPlainSkill(skill);
  }

  void NameProperties(const HeroSkillMaster& skill) {
    // The first exchange yields the empty string and the later ones the comma, so the list doesn't
    // start with a separator.
    const char* separator = "";
    for (const auto& property : SkillPropertyMaster::By<&SkillPropertyMaster::GroupId>(skill.Property)) {
      _texts.Properties += std::exchange(separator, ", ") + OptionalText("SkillProperty_" + property->SkillType);
    }
  }

  // Takes name and description from the granted skill in place of the row's. `Point` stays empty
  // here, so `Write` adds the roll.
  void DescribeActiveSkill(const HeroSkillMaster& passive) {
    auto active = DataHeroActiveSkill::CreateGrantedBy(passive, _values.Level);
    if (!active) return;
    _texts.Desc = active->Desc();
    _texts.Name = active->Name();
    int32_t limit = active->Master()->ReduceCooltimeOption;
    // Below 1 no limit is named; 1 has a text of its own, while 3, say, goes into the format.
    if (limit < 1) return;
    _texts.Properties += ", " + (limit == 1 ? Localize::Get(E_Localize::CooltimeReduceLimit)
                                            : Localize::GetWithArgs(E_Localize::CooltimeReduceLimitFormat, limit));
  }

  int32_t ValueOf(const Ref<HeroSkillMaster>& skill) const {
    return DataHeroSkill(skill, _values.Level, _values.UserValue).SkillValuePure();
  }

  // The first property row, where there is one, gives the value from the roll alone; without one
  // the hero skill's own value is shown.
  void ShowMissileSkill(const Ref<HeroSkillMaster>& skill) {
    auto properties = MissilePropertyMaster::By<&MissilePropertyMaster::SkillId>(skill->SkillId);
    Show(properties.empty() ? ValueOf(skill) : properties.First()->GetSkillValue(_values.UserValue));
  }

  void ShowTimeEffect(const HeroSkillMaster& skill) {
    bool showsChance = skill.SkillType.contains("TimeEffectProb") && skill.Param1 == 1;
    // The value from the roll is multiplied by the level: 20 at level 3 gives 60. No time is
    // passed to the format in this case.
    if (showsChance) return Show(skill.GetSkillValue(_values.UserValue) * _values.Level);
    auto row = TimeEffectMaster::Get(skill.SkillId);
    if (!row) return;
    auto effect = New<DataTimeEffect>(row, _values.Level, nullptr, _values.UserValue);
    // `effect` is needed in both cases, since its time is the format's second argument.
    int32_t value = GrowsWithRune() ? DataTimeEffect::GetSkillValueByRune(row, _values.UserValue, _values.Level)
                                    : effect->SkillValue();
    _texts.Point = PointText(float(value), effect->Time());
  }

  void ShowPlainSkill(const Ref<HeroSkillMaster>& skill) {
    int32_t value = ValueOf(skill);
    Show(GrowsWithRune() ? value * _values.Level : value);
    // Each factor found in the description is answered with the value times that factor: 40 with
    // 1.5 gives 60, before the row's multiplier. `PointEx` is overwritten each time and so keeps
    // the last.
    _texts.Desc = ValueMarks::Fill(_texts.Desc, [&](float factor) {
      _texts.PointEx = PointText(factor * float(value));
      return Localize::GetWithArgs(E_Localize::MainSkillValueFormat, _texts.PointEx);
    });
  }

  const EquipSkillMaster& _row;
  AbilityTexts::Values _values;
  std::string _pointFormat;
  AbilityTexts _texts;
};
}  // namespace

AbilityTexts AbilityTexts::Write(const EquipSkillMaster& row, const Values& values) {
  return AbilityTextWriter(row, values).Write();
}

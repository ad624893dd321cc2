/*
 * Turns the hero's ability lists into stats. The update methods for single sources copy their list
 * and call `UpdateAbilitySkill`, which lets a `HeroAbilityBuilder` work on this hero and sends the
 * status event afterwards. `ApplyAbilitySkill` handles one ability by its type: stat types go
 * through the helpers below into the manager passed in, monster bonuses and damage reductions into
 * the hero's own lists. Types that grow get their multiplier from `GrowthLevelOf`.
 */
#include <algorithm>
#include <cmath>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/character/DataDamageReduce.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/hero/HeroAbilityBuilder.h"
#include "domain/rules/ability/StatusSkillManager.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/E_GlobalConfig.h"

namespace {
/// Over the four main slots, however many pieces are worn.
int32_t AverageLevel(const DataCharacterHero::EquipList& pieces, int32_t (DataEquip::*level)() const) {
  int32_t sum = 0;
  for (const auto& piece : pieces) sum += (*piece.*level)();
  // Empty slots count as level 0, since the divisor stays four: two pieces of levels 10 and 7 give
  // 17 * 0.25 = 4.25, so 4.
  return int32_t(std::floor(float(sum) * 0.25f));
}

void ApplyTimesLevel(StatusSkillManager& manager, const DataCharacterAbility& ability, std::string_view label,
                     int32_t level) {
  DataStatusSkillGroup group(ability.SkillId());
  for (const auto& row : group.Skills()) {
    manager.ApplySkill(New<DataStatusSkill>(label, row, level, ability.UserValue(), ability.AwakenLevel()));
  }
}

void ApplyStatus(StatusSkillManager& manager, const DataCharacterAbility& ability) {
  // Runes multiply by the ability's own level and need no growth level, though they share the path
  // of the growing types.
  if (ability.IsRuneAbility()) return ApplyTimesLevel(manager, ability, "Rune", ability.Level());
  DataStatusSkillGroup group(ability.SkillId());
  for (const auto& row : group.Skills()) {
    manager.ApplySkill(New<DataStatusSkill>(row, ability.Level(), ability.UserValue(), ability.AwakenLevel()));
  }
}
}  // namespace

void DataCharacterHero::UpdateAbilitySkill() {
  HeroAbilityBuilder(*this).Build();
  _subjectUpdateStatus.Send();
}

void DataCharacterHero::UpdateAllCharacterAbility(const AbilityList& abilities) {
  // Replaces the former list as a whole, so null or an empty list takes these abilities away.
  _allCharacterLevelAbilities = OwnCopy(abilities);
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateLabAbility(const AbilityList& abilities) {
  _labAbilities = OwnCopy(abilities);
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateAccountAbility(const AbilityList& abilities) {
  _accountAbilities = OwnCopy(abilities);
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateBuffAbility(const AbilityList& abilities) {
  _buffAbilities = OwnCopy(abilities);
  UpdateAbilitySkill();
}

void DataCharacterHero::ApplyAbilitySkill(const Ref<DataCharacterAbility>& ability,
                                          const Ref<StatusSkillManager>& manager) {
  using Type = E_AbilitySkillType;
  switch (ability->SkillType()) {
    /// The stats of these `StatusSkillMaster` rows.
    case Type::Status: return ApplyStatus(*manager, *ability);
    /// The same, times the hero's level.
    case Type::StatusByLevel:
    /// The same, times the ruby level of the piece that brings it.
    case Type::StatusByRubyLevel:
    /// The same, times the level of the piece that brings it.
    case Type::StatusByEquipLevel:
    /// The same, times the average ruby level of all pieces.
    case Type::StatusByRubyLevelAverage:
    /// The same, times the average level of all pieces.
    case Type::StatusByEquipLevelAverage: return ApplyTimesLevel(*manager, *ability, "Grow", GrowthLevelOf(*ability));
    /// More damage against some monsters.
    case Type::MonsterDamageBonus:
      // An id without a row adds nothing. Duplicates are not looked for: an ability applied twice
      // lists its bonus twice.
      if (auto row = MonsterDamageBonusMaster::Get(ability->SkillId())) {
        _damageBonus.Add(New<DataMonsterDamageBonus>(row, ability));
      }
      return;
    /// Less damage of some kinds.
    case Type::DamageReduce:
      return _damageReduceList.AddRange(DataDamageReduceGroup(ability->SkillId(), ability).Datas());
    /// A passive skill, or by `ActiveSkillAdd` an active one.
    case Type::HeroSkill:
    case Type::Missile:
    /// A run begins with this ability.
    case Type::StartRandomAbility: return;
  }
}

int32_t DataCharacterHero::GrowthLevelOf(const DataCharacterAbility& ability) const {
  auto limited = [&](int32_t level, E_GlobalConfig key) {
    // The ability's own limit wins, and 0 there means that the configured one counts. Level 30
    // with an own limit of 20 gives 20; with 0 and a configured 25 it gives 25.
    int32_t own = ability.Master()->MaxLevel;
    return level < 0 ? 0 : std::min(level, own != 0 ? own : GlobalConfigMaster::GetInt(key));
  };
  using Type = E_AbilitySkillType;
  using Key = E_GlobalConfig;
  switch (ability.SkillType()) {
    case Type::StatusByRubyLevel: return limited(ability.RubyLevel(), Key::StatusRubyLevelMax);
    case Type::StatusByEquipLevel: return limited(ability.EquipLevel(), Key::StatusEquipLevelMax);
    case Type::StatusByRubyLevelAverage:
      // The limit applies to the average, not to the single piece. With a limit of 10, levels 24,
      // 4, 4 and 4 give 9; limiting each piece first would give 5.
      return limited(AverageLevel(_equips, &DataEquip::OverLevel), Key::StatusRubyLevelAvgMax);
    case Type::StatusByEquipLevelAverage:
      return limited(AverageLevel(_equips, &DataEquip::Level), Key::StatusEquipLevelAvgMax);
    default: return limited(_level, Key::StatusCharacterLevelMax);
  }
}

void DataCharacterHero::ResetAbilityForDisplay() {
  // Both managers are replaced, because a stat's bonus is summed over both groups. The new ones
  // hold base values alone; the ability list, counters and monster bonuses stay as they are.
  _statusSkillForEquip = New<StatusSkillManager>(Ref(this), BaseWithAscension());
  _statusSkillForOther = New<StatusSkillManager>(Ref(this), BaseWithEquipment());
}

void DataCharacterHero::RemoveMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus) {
  std::string key = bonus->Key();
  // Without this check an empty key would match, and remove, the other entries that have none.
  if (key.empty()) return;
  _damageBonus.RemoveIf([&](const Ref<DataMonsterDamageBonus>& entry) { return entry->Key() == key; });
}

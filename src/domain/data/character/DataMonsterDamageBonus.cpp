/*
 * Turns one row of the bonus table into a number in thousandths, together with the grade and the
 * kinds of monsters it applies to. The constructors differ in where level, awakening and key come
 * from, and all of them end in Init, which leaves a bonus of 0 with no grade and no kinds when the
 * row is null. Names from the row are matched with enum members here, so later checks only compare
 * values.
 */
#include "domain/data/character/DataMonsterDamageBonus.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/skill/RuneRule.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/define/CharacterEnums.h"

DataMonsterDamageBonus::DataMonsterDamageBonus(const std::string& id, int32_t userValue) {
  Init(MonsterDamageBonusMaster::Get(id), userValue, 1, 1, false);
}

DataMonsterDamageBonus::DataMonsterDamageBonus(const Ref<MonsterDamageBonusMaster>& master, int32_t level,
                                               int32_t userValue, int32_t awakenLevel, std::string key)
    : _level(level), _awakenLevel(awakenLevel), _key(std::move(key)) {
  Init(master, userValue, level, awakenLevel, false);
}

DataMonsterDamageBonus::DataMonsterDamageBonus(const Ref<MonsterDamageBonusMaster>& master,
                                               const Ref<DataCharacterAbility>& ability)
    : _level(ability->Level()), _awakenLevel(ability->AwakenLevel()) {
  Init(master, ability->UserValue(), _level, _awakenLevel, ability->IsRuneAbility());
}

void DataMonsterDamageBonus::Init(const Ref<MonsterDamageBonusMaster>& master, int32_t userValue, int32_t level,
                                  int32_t awakenLevel, bool isRuneAbility) {
  if (!master) return;
  _master = master;
  int32_t rolled = master->GetSkillValue(userValue);
  // For a rune ability, while rune skills grow, the level multiplies the rolled value: 20 at level
  // 3 gives 60. Otherwise the gains for level and for awakening are added to the roll.
  _skillValue = isRuneAbility && DoRuneSkillsGrow() ? level * rolled
                                                    : rolled + GainAtLevel(master->AddSkillByLevel, level) +
                                                          GainAtLevel(master->AddSkillByAwaken, awakenLevel);
  // A name that matches no member leaves the grade empty, and IsMonsterGrade then answers false
  // for every grade.
  _grade = MembersOf(E_EnemyGrade{}).Find(master->MonsterGrade).transform([](int32_t n) { return E_EnemyGrade(n); });
  for (const std::string* type : {&master->MonsterType1, &master->MonsterType2, &master->MonsterType3,
                                  &master->MonsterType4, &master->MonsterType5}) {
    TryAdd(*type);
  }
}

void DataMonsterDamageBonus::TryAdd(std::string_view monsterType) {
  if (auto type = MembersOf(E_MonsterType{}).Find(monsterType)) _monsterTypes.Add(E_MonsterType(*type));
}

#pragma once
#include <string>

#include "engine/core/List.h"
#include "master/define/CharacterEnums.h"

class DataCharacterAbility;
struct MonsterDamageBonusMaster;

/// More damage against a grade and some kinds of monsters. All bonuses that fit a target add up.
class DataMonsterDamageBonus : public Object {
public:
  /// An unknown id gives a bonus of 0 without a row.
  DataMonsterDamageBonus(const std::string& id, int32_t userValue);
  DataMonsterDamageBonus(const Ref<MonsterDamageBonusMaster>& master, int32_t level, int32_t userValue,
                         int32_t awakenLevel, std::string key);
  DataMonsterDamageBonus(const Ref<MonsterDamageBonusMaster>& master, const Ref<DataCharacterAbility>& ability);

  const List<E_MonsterType>& MonsterTypes() const { return _monsterTypes; }
  const Ref<MonsterDamageBonusMaster>& Master() const { return _master; }
  int32_t Level() const { return _level; }
  int32_t AwakenLevel() const { return _awakenLevel; }
  int32_t SkillValue() const { return _skillValue; }  ///< Thousandths.
  /// Names the skill that may take the bonus away again; empty for all other sources.
  const std::string& Key() const { return _key; }

  bool IsMonsterType(E_MonsterType type) const { return type == E_MonsterType::All || _monsterTypes.Contains(type); }
  bool IsMonsterGrade(E_EnemyGrade grade) const { return _grade && (_grade == E_EnemyGrade::All || _grade == grade); }

  void Init(const Ref<MonsterDamageBonusMaster>& master, int32_t userValue, int32_t level, int32_t awakenLevel,
            bool isRuneAbility);
  /// Adds the kind of this name, where there is one.
  void TryAdd(std::string_view monsterType);

private:
  List<E_MonsterType> _monsterTypes;
  Ref<MonsterDamageBonusMaster> _master;
  int32_t _level = 1, _awakenLevel = 1, _skillValue = 0;
  std::string _key;
  std::optional<E_EnemyGrade> _grade;
};

#pragma once
#include <array>
#include <string>

#include "domain/data/character/DataCharacter.h"
#include "engine/core/Color.h"
#include "engine/core/List.h"
#include "master/define/CharacterEnums.h"

class DataEnemySpecialSkill;
class DataEnemySummon;
class DataMissileScript;
struct EnemyMaster;
struct EnemyReinforceMaster;

/// One enemy at a level, with its attacks, special skills and reinforcement. Rooms and waves keep them as templates,
/// and the battle spawns clones.
class DataCharacterEnemy : public DataCharacter {
public:
  static constexpr const char* AppearTimeLineAssetName = "AppearTimeLine";

  DataCharacterEnemy(Ref<EnemyMaster> master, int32_t level);

  int64_t Hp() const override;
  int64_t Atk() const override;
  int32_t AtkSpeed() const override { return _atkSpeed; }
  int32_t Critical() const override { return _critical; }
  int32_t CriticalDamage() const override { return _criticalDamage; }
  int32_t MoveSpeed() const override;
  int32_t Evasion() const override { return 0; }
  int64_t RecoveryHp() const override { return _recoveryHp; }
  /// The number alone: `ApplyLevel` brings the stats along.
  void SetLevel(int32_t level) override { _level = level; }
  int32_t Level() const override { return _level; }
  std::string Name() const override;
  bool IsVehicle() const override;
  float Scale() const override { return _scale; }
  float DefaultMoveSpeedForAnimation() const override;
  E_MoveType MoveType() const override { return _moveType; }

  const Ref<EnemyMaster>& Master() const { return _master; }
  E_EnemyGrade Grade() const { return _grade; }
  const std::string& AI() const;
  bool UseCustomCollider() const;
  const List<E_MonsterType>& MonsterTypes() const { return _monsterTypes; }
  int32_t DamageStopResist() const { return _damageStopResist; }
  int32_t KnockbackResist() const { return _knockbackResist; }
  int32_t ShieldHp() const { return _shieldHp; }
  int32_t ShieldRegenSpeed() const { return _shieldRegenSpeed; }

  /// The five attacks; null where the row has none.
  const std::array<Ref<DataMissileScript>, 5>& Skills() const { return _skills; }
  const Ref<DataMissileScript>& Skill1() const { return _skills[0]; }
  const Ref<DataMissileScript>& Skill2() const { return _skills[1]; }
  const Ref<DataMissileScript>& Skill3() const { return _skills[2]; }
  const Ref<DataMissileScript>& Skill4() const { return _skills[3]; }
  const Ref<DataMissileScript>& Skill5() const { return _skills[4]; }
  const Ref<DataMissileScript>& SkillForGiant() const { return _skillForGiant; }
  const List<Ref<DataEnemySpecialSkill>>& SpecialSkills() const { return _specialSkills; }
  /// Null where it summons nobody. Made at the first question, so that sets which summon each other do no harm.
  const Ref<DataEnemySummon>& Summon() const;

  bool IsReinforce() const { return bool(_reinforceData); }
  const Ref<EnemyReinforceMaster>& ReinforceData() const { return _reinforceData; }
  bool IsGiant() const { return _isGiant; }
  bool IsReinforceColor() const { return _isReinforceColor; }
  Color ReinforceColor() const { return _reinforceColor; }

  int32_t WorldHp() const { return _worldHp; }
  int32_t WorldAttack() const { return _worldAttack; }
  /// What the battle starts it with where `IsCustomRemain`.
  int64_t RemainHp() const { return _remainHp; }
  bool IsCustomRemain() const { return _customRemain; }
  bool IsLastBoss() const { return _isLastBoss; }
  /// Comes when the time runs out: a boss by its grade, but none that has to fall.
  bool IsReaper() const { return _isReaper; }
  bool IsEventMonster() const { return _isEventMonster; }
  int32_t DropCount() const { return _dropCount; }
  void SetDropCount(int32_t count) { _dropCount = count; }
  /// The stage row's monster column, from 1; 0 where it came from elsewhere.
  int32_t IndexForBattle() const { return _indexForBattle; }
  void SetIndexForBattle(int32_t index) { _indexForBattle = index; }

  /// A reinforced enemy ends at this level plus that of its reinforcement, with the bonuses on top.
  void ApplyLevel(int32_t level);
  /// Null does nothing.
  void Reinforce(const Ref<EnemyReinforceMaster>& row);
  /// Factors in thousandths; below 1 leaves the stat as it is.
  void SetWorldStatus(int32_t hp, int32_t attack);
  /// Its attack is no less than that, whatever its level and world.
  void SetLeastAttack(int64_t attack) { _leastAttack = attack; }
  /// At least 1. Levels and reinforcements keep it from now on.
  void SetRemainHp(int64_t remain);
  /// Levels, reinforcements and the world's factor leave both alone from now on.
  void SetCustomHp(int64_t hp, int64_t remain);
  /// Called up by a skill: it drops nothing.
  void SetEventMonster();
  void SetLastBoss() { _isLastBoss = true; }
  void SetReaper() { _isReaper = true; }
  /// Starts from the present level, so that a cloned reinforcement adds its levels once more. Column, drop count and
  /// event mark are not taken over.
  Ref<DataCharacterEnemy> Clone(bool cloneReinforce) const;

  /// Null where the key is empty or names no script.
  static Ref<DataMissileScript> GetMissileScript(const std::string& id);
  void TryAddMonsterType(const std::string& name);
  void TryAddEnemySpecialSkill(const std::string& key);

private:
  void Init(int32_t level);
  void ApplyLevelStats(int32_t level);
  void ApplyReinforceStats(int32_t baseLevel);
  void ApplyReinforceColor(const std::string& text);

  Ref<EnemyMaster> _master;
  Ref<EnemyReinforceMaster> _reinforceData;
  std::array<Ref<DataMissileScript>, 5> _skills;
  Ref<DataMissileScript> _skillForGiant;
  List<E_MonsterType> _monsterTypes;
  List<Ref<DataEnemySpecialSkill>> _specialSkills;
  mutable Ref<DataEnemySummon> _summon;
  E_EnemyGrade _grade = E_EnemyGrade::Normal;
  E_MoveType _moveType = E_MoveType::Walk;
  Color _reinforceColor;
  int64_t _remainHp = 0, _leastAttack = 0;
  int32_t _level = 0, _dropCount = 1, _indexForBattle = 0;
  int32_t _damageStopResist = 0, _knockbackResist = 0, _shieldHp = 0, _shieldRegenSpeed = 0;
  int32_t _worldHp = 0, _worldAttack = 0;
  float _scale = 1, _hpRate = 1, _attackRate = 1, _bonusMoveSpeedRate = 0;
  bool _isGiant = false, _isReinforceColor = false, _isLastBoss = false, _isReaper = false;
  bool _isEventMonster = false, _customHp = false, _customRemain = false;
};

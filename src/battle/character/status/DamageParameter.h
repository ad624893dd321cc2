#pragma once
#include <array>
#include <optional>

#include "battle/character/status/DamageTypeSet.h"
#include "battle/character/status/IDamageTarget.h"
#include "engine/core/Handle.h"
#include "engine/core/List.h"

enum class E_ActiveSkillCategory : int32_t;
enum class E_DamageType : int32_t;
enum class E_HeroAttackType : int32_t;
enum class E_Team : int32_t;
enum class E_WeaponType : int32_t;
class ConditionJudge;
class DataCharacter;
class DataMissileSkill;
class DataMonsterDamageBonus;
class GoCharacterBase;

struct DamageResult {
  int64_t Damage = 0;
  bool IsCritical = false, IsSuperCritical = false;  ///< Never both.
};

/// One hit, as its victim tells of it.
struct DamageInfo : DamageResult {
  Handle<Node> Executor;
  bool IsSkill = false;
  DamageTypeSet DamageTypes;
  Handle<GoCharacterBase> DamagedCharacter;
  Ref<DataCharacter> Dealer = nullptr;  ///< Null where it was a thing.
};

/// What an attack carries: the attacker's values at the moment it was set up, its kinds and its modifiers. Working out
/// a hit doesn't change it, so one serves any number of targets. Chances are thousandths.
class DamageParameter : public Object {
public:
  enum class DamageCalculateType {
    Normal,
    PercentHp  ///< The attack is thousandths of the target's maximum HP.
  };

  DamageParameter(E_DamageType damageType, int64_t attack, Handle<Node> executor, float rate = 1,
                  DamageCalculateType type = DamageCalculateType::Normal);
  DamageParameter(E_DamageType damageType, int64_t attack, Handle<Node> executor, float damageStopTime,
                  int32_t critical, float criticalRate, float damageRate, DamageCalculateType type,
                  int32_t superCritical);

  /// Without what a missile sets for itself: conditions, attacks by team, penetration and time of flight.
  Ref<DamageParameter> Copy(float damageRate = 1) const;
  Ref<DamageParameter> Copy(Handle<Node> attacker, float damageRate = 1) const;

  /// Rolls for a critical hit and applies all bonuses and the target's reductions. Never below 0.
  DamageResult ResultDamage(IDamageTarget& target) const;
  /// The target's reductions alone.
  static int64_t CalculateDamage(const IDamageTarget& target, const DamageTypeSet& damageTypes, int64_t damage);

  int64_t Attack() const { return _attack; }
  int64_t AttackWithDamageRate() const;
  void UpdateAttack(int64_t attack) { _attack = attack; }
  void UpdateStatus(int64_t atk, int32_t critical, float criticalDamageRate, int32_t superCritical);
  void SetAttackRate(float rate) { AttackRate = rate; }

  const DamageTypeSet& DamageTypes() const { return _damageTypes; }
  void AddDamageType(E_DamageType type);
  /// Comes in place of `Missile`, as the last kind; nothing changes where it is there already.
  void MarkAsMeleeMissile();
  /// Only those can be evaded.
  bool IsMissile() const;
  /// The strike of a dash.
  bool IsChargeAttack() const;
  bool IsHeroWeaponMelee() const { return _isHeroWeaponAttack && _isHeroWeaponMelee; }
  void SetHeroAttackType(E_HeroAttackType type);
  /// Adds the kinds of damage that follow from them, too.
  void SetHeroAttackType(E_HeroAttackType type, E_ActiveSkillCategory category, E_WeaponType weapon);

  /// All but this target take `splashRate` times the damage.
  void SetSplashSetting(Handle<IDamageTarget> target, float splashRate);
  /// The share of the attack that piercing has cost; there is a least one.
  void SetReduceAttack(float rate);
  /// Against this team the attack is that fixed one.
  void SetExtensionAttackByTeam(E_Team targetTeam, int32_t attack) {
    _extensionAttackByTeam.at(size_t(targetTeam)) = attack;
  }
  // The lists stay shared with the caller, and the first with all copies.
  void SetMonsterDamageBonus(List<Ref<DataMonsterDamageBonus>> bonuses) {
    _monsterDamageBonusList = std::move(bonuses);
  }
  /// Counts once, however often it is added.
  void AddMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus);
  void SetConditionPropertyUp(List<Ref<ConditionPropertyUp>> conditions) {
    _conditionPropertyUp = std::move(conditions);
  }

  /// What the attacker's abilities add to the missiles that carry this; may be null.
  List<Ref<DataMissileSkill>> MissileSkills = nullptr;
  int32_t Critical = 0, SuperCritical = 0;
  float CriticalDamageRate = 0;  ///< 1.5 adds 150 %.
  float AttackRate = 1;
  float StopByDamageTime = 0;  ///< Seconds for which the victim staggers.
  Handle<Node> Executor;       ///< May be null.
  /// Whose attack it is, also where a part of their missile hits; null where it is a thing's.
  Ref<DataCharacter> Dealer;
  float ElapsedTimeForMissile = 0;
  bool IsSplashReduce = false;
  Handle<IDamageTarget> TargetForSplashReduce;
  float SplashRate = 0, ReduceAttack = 0;
  E_HeroAttackType HeroAttackType{};
  E_ActiveSkillCategory HeroSkillCategory{};
  E_WeaponType HeroWeaponType{};
  bool IsHeroAttack = false, IsHeroAttackOnly = false;  ///< By the long and by the short `SetHeroAttackType`.

private:
  bool IsNormalAttack() const;
  int64_t PlainDamage(const IDamageTarget& target) const;
  DamageResult RollCritical(const ConditionJudge& conditions) const;
  float Multiplier(const IDamageTarget& target, const ConditionJudge& conditions) const;
  int32_t SuperCriticalRate() const;
  int64_t SoftenedForSupporter(const IDamageTarget& target, int64_t damage) const;

  int64_t _attack;
  DamageCalculateType _damageCalculateType;
  DamageTypeSet _damageTypes;
  List<Ref<DataMonsterDamageBonus>> _monsterDamageBonusList = nullptr;
  List<Ref<ConditionPropertyUp>> _conditionPropertyUp = nullptr;
  std::array<std::optional<int32_t>, 3> _extensionAttackByTeam;
  bool _isHeroWeaponAttack = false, _isHeroWeaponMelee = false;
};

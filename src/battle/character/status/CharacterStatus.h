#pragma once
#include <functional>

#include "engine/core/Subject.h"

class DataCharacter;

/// The live stats and hit points of one character: what its data gives, and what effects, skills and the battle mode
/// add. A bonus is applied as a signed amount and taken away by its negation. Whole-number chances and penalties are
/// thousandths. It is dead from the hit that takes it below 1 HP, and then ignores damage and heals.
class CharacterStatus : public Object {
public:
  struct HpParam {
    float Rate = 0;
    int64_t Hp = 0, MaxHp = 0;
    int64_t Damage = 0;  ///< Of the killing hit; 0 in every other notice.
  };

  /// Starts with the data's HP, and tells nobody. `parent` is the character that owns it.
  virtual void Init(Ref<DataCharacter> dataCharacter, Handle<Object> parent);
  /// Takes other data and keeps the HP, as far as they fit.
  void Update(Ref<DataCharacter> dataCharacter);
  /// Critical chance, evasion and the speed rates stay: their effects take them away themselves.
  virtual void ResetBonus();
  virtual void Dispose() {}
  const Handle<Object>& Parent() const { return _parent; }

  // Stats.
  int64_t Hp() const { return _hp; }
  bool IsDie() const { return _hp < 1; }
  bool WouldDieOf(int64_t damage) const;
  /// A hit would have killed it, and something keeps it up still. Nothing heals it any more.
  bool IsBeaten() const { return _isBeaten && !IsDie(); }
  virtual int64_t MaxHp() const;
  virtual int64_t Atk() const;
  virtual int32_t AtkSpeed() const;  ///< Percent.
  int32_t Def() const { return 0; }
  virtual int32_t Critical() const;
  virtual int32_t SuperCritical() const { return _superCriticalTimeEffect; }
  virtual int32_t SuperCriticalSkill() const { return _superCriticalSkillTimeEffect; }
  float CriticalDamageRate() const;
  virtual float MoveSpeed() const;  ///< Units a second.
  virtual float BonusHealRate() const { return _bonusHealRate; }
  int64_t RecoveryHp() const;
  virtual int32_t Evasion() const;
  int32_t FinalHealPenalty() const { return _finalHealPenaltyRate; }
  virtual float DamageReduceRate() const { return LimitedReduction(_damageReduce); }
  virtual int32_t DamageReduceCut() const { return 0; }
  float DamageIncreaseRate() const { return _damageIncrease; }
  virtual int32_t Splash() const { return _splashTimEffect; }

  // The data's own.
  int64_t BaseAtk() const;
  int32_t BaseAtkSpeed() const;
  int64_t BaseHp() const;
  float BaseMoveSpeed() const;
  int64_t BaseHpRecovery() const;

  // Hit points.
  HpParam GetHpInfo(int32_t damage = 0) const;
  /// Cuts them down to the maximum and tells of them.
  void UpdateHp();
  /// Nobody dies of it.
  void SetHp(int64_t hp);
  void Damaged(int64_t damage);
  /// Heals give their amount after penalties, whether or not it reached the HP.
  int64_t Heal(int64_t heal);
  int64_t HealRecoveryHp();
  int64_t HealByRate(float rate);
  void Revive(float rate);
  /// Sets the factors of attack and maximum HP, and fills the HP.
  void Reinforce(float attack, float hp);
  /// From now on hits leave 1 HP at least.
  void SetNoDieMode() { ApplyEndurance(1); }
  /// Asked before a death: by answering true it leaves 1 HP.
  void SetRescue(std::function<bool()> function) { _rescue = std::move(function); }
  /// Sees each damage first; by answering true it has dealt with it.
  void SetDamageInjection(std::function<bool(int64_t)> function) { _damageInjectionFunc = std::move(function); }
  /// Tells the HP that hits take in place of its own.
  void SetSharedHp(std::function<int64_t()> function) { _sharedHp = std::move(function); }
  /// Gets all heals instead of the HP.
  void SetHealInjection(std::function<void(int64_t)> procedure) { _healInjectionFunc = std::move(procedure); }

  // Bonuses.
  void ApplyEndurance(int32_t amount) { _endurance += amount; }
  void ApplyAttackSpeedUp(int32_t amount);
  virtual void ApplyAttackUp(int64_t amount);
  void ApplyCriticalUp(int32_t amount);
  void ApplySuperCriticalUp(int32_t amount);
  void ApplySuperCriticalSkillUp(int32_t amount);
  void ApplyCriticalDamageUp(float amount);
  void ApplySplashUp(int32_t amount) { _splashTimEffect += amount; }
  void ApplyBonusHealRate(float amount) { _bonusHealRate += amount; }
  void ApplyMoveSpeedUp(float amount) { _moveSpeedTimeEffect += amount; }
  void ApplyRecoveryHp(int64_t amount);
  void ApplyRecoveryMana(int32_t amount);
  void ApplyMana(int32_t amount) { _manaTimeEffect += amount; }
  void ApplyFinalRecoveryHp(float amount) { _finalHpRecoveryRate += amount; }
  void ApplyFinalRecoveryMana(float amount) { _finalManaRecoveryRate += amount; }
  void ApplyEvasion(int32_t amount) { _evasionTimeEffect += amount; }
  void AddMoveSpeedRate(float amount);
  /// Of moving and attacking alike.
  void ApplySpeedRate(float amount);
  void ApplyDamageReduce(float amount) { _damageReduce += amount; }
  void ApplyDamageIncrease(float amount) { _damageIncrease += amount; }
  // A penalty replaces the one before.
  void ApplyHealPenalty(int32_t penalty) { _finalHealPenaltyRate = penalty; }
  void ApplyRecoveryHpPenalty(int32_t penalty) { _finalRecoveryHpPenaltyRate = penalty; }

  Observable<HpParam>& OnUpdateHp() { return _subjectHp; }
  Observable<>& OnDie() { return _subjectDie; }
  Observable<int32_t>& OnUpdateAttackSpeed() { return _subjectAttackSpeed; }
  Observable<int64_t>& OnUpdateAttack() { return _subjectAttack; }
  // These two tell the whole bonus.
  Observable<int64_t>& OnUpdateRecoveryHpUp() { return _subjectRecoveryHpUp; }
  Observable<int32_t>& OnUpdateRecoveryManaUp() { return _subjectRecoveryManaUp; }
  /// The amount of a heal, also what didn't fit.
  Observable<int64_t>& OnUpdateByHeal() { return _subjectHeal; }
  // For characters that share their HP.
  Subject<HpParam>& SubjectUpdateHp() { return _subjectHp; }
  Subject<>& SubjectDie() { return _subjectDie; }

protected:
  static float LimitedReduction(float rate);
  void TellHp() { _subjectHp.Send(GetHpInfo()); }

  Ref<DataCharacter> _data;
  int64_t _hp = 0, _atkTimeEffect = 0;
  int32_t _atkSpeedTimeEffect = 0, _evasionTimeEffect = 0, _splashTimEffect = 0;
  int32_t _criticalTimeEffect = 0, _superCriticalTimeEffect = 0, _superCriticalSkillTimeEffect = 0;
  int32_t _recoveryManaTimeEffect = 0, _manaTimeEffect = 0;
  float _bonusHealRate = 0, _moveSpeedTimeEffect = 0, _damageReduce = 0;
  float _moveSpeedRateBySystem = 1, _finalAttackRate = 1, _finalHpRate = 1, _finalManaRecoveryRate = 1;
  Subject<int32_t> _subjectAttackSpeed;
  Subject<int64_t> _subjectAttack;

private:
  void ClearCommonBonuses();
  void AddHp(int64_t heal);

  Handle<Object> _parent;
  int64_t _recoveryHpTimeEffect = 0;
  int32_t _finalHealPenaltyRate = 0, _finalRecoveryHpPenaltyRate = 0;
  float _criticalDamageTimeEffect = 0, _damageIncrease = 0;
  float _finalAttackSpeed = 1, _finalHpRecoveryRate = 1;
  float _cacheFinalAttackSpeed = 1, _cacheFinalMoveSpeed = 1;  // the speed rates within their limits
  int32_t _endurance = 0;                                      // how many reasons there are not to die
  bool _isBeaten = false;
  std::function<bool()> _rescue;
  std::function<bool(int64_t)> _damageInjectionFunc;
  std::function<int64_t()> _sharedHp;
  std::function<void(int64_t)> _healInjectionFunc;
  Subject<HpParam> _subjectHp;
  Subject<> _subjectDie;
  Subject<int64_t> _subjectRecoveryHpUp, _subjectHeal;
  Subject<int32_t> _subjectRecoveryManaUp;
};

#pragma once
#include <string>
#include <vector>

#include "battle/character/status/CharacterStatus.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Map.h"

enum class E_ActiveSkillCategory : int32_t;
enum class E_HeroAttackType : int32_t;
class DataCharacterHero;
class DataHeroActiveSkill;

/// The status of a hero: three kinds of attack, stats within the game's limits, mana, dash charges, and what the battle
/// adds to single skills. Mana and dash recharge on the game's clock while the hero lives, until `Dispose`.
class CharacterStatusHero : public CharacterStatus {
public:
  /// With full mana and every dash ready; with the HP that the data carries over, else full.
  void Init(Ref<DataCharacter> dataCharacter, Handle<Object> parent) override;
  void ResetBonus() override;
  void Dispose() override { _disposeUpdate.Dispose(); }
  /// Takes the HP that the data carries over, for the last time.
  void CheckRemainHpFlag();
  std::string ToString() const;

  // Stats.
  int64_t MaxHp() const override;
  int64_t Atk() const override;
  int64_t AtkSkill() const;
  int64_t AtkDash() const;  ///< The skill attack with what only dash attacks gain.
  float AtkWeaponBonusRate() const;
  int32_t AtkSpeed() const override;
  int32_t Critical() const override;
  int32_t CriticalSkill() const;
  int32_t SuperCritical() const override;
  int32_t SuperCriticalSkill() const override;
  float CriticalSkillDamageRate() const { return BaseCriticalSkillDamageRate() + _criticalDamageSkillTimeEffect; }
  float MoveSpeed() const override;
  float BonusHealRate() const override;
  int32_t Evasion() const override;
  float DamageReduceRate() const override;
  int32_t DamageReduceCut() const override;
  int32_t Splash() const override;

  // The data's own.
  int64_t BaseAtkSkill() const;
  int32_t BaseMana() const;
  float BaseManaRecovery() const;
  int32_t BaseCritical() const;
  int32_t BaseCriticalSkill() const;
  float BaseCriticalDamageRate() const;
  float BaseCriticalSkillDamageRate() const;
  int32_t PetAttackUp() const;
  int32_t ExpDrop() const;
  int32_t CoinDrop() const;
  float DashSpeed() const;
  float ItemRange() const;
  /// Thousandths of further power.
  int32_t GetSkillUp(E_ActiveSkillCategory category) const;

  // What the attacks are made of, before one is converted into the other.
  int64_t GetAttack() const;
  int64_t GetAttackSkill() const;
  float GetHpUnderAttackUpRate() const;
  // Gains for being faster than by nature.
  int64_t GetMoveToAttack() const { return GainBySpeed(_convertMoveToAttack, &CharacterStatusHero::BaseAtk); }
  int64_t GetMoveToSkill() const { return GainBySpeed(_convertMoveToSkill, &CharacterStatusHero::BaseAtkSkill); }
  int32_t GetMoveToAttackSpeed() const {
    return ToInt32(double(GainBySpeed(_convertMoveToAtkSpeed, &CharacterStatusHero::BaseAtkSpeed)));
  }

  // Thousandths for skills by their property or their random ability. "ByStatus" is the data's share.
  int32_t GetSkillPropertyUp(SkillPropertyId id) const;
  int32_t GetSkillPropertyUpByStatus(SkillPropertyId id) const;
  int32_t GetSamePropertyUp(SkillPropertyId id) const { return _samePropertyUp.Get(id); }
  int32_t GetSkillPropertyCooltimeReduce(SkillPropertyId id) const;
  int32_t GetSkillPropertyCooltimeByStatus(SkillPropertyId id) const;
  int32_t GetRandomSkillPowerUp(int32_t id) const { return _randomSkillPowerUp.Get(id); }
  int32_t GetRandomSkillCooltimeReduce(int32_t id) const { return _randomSkillCooltimeReduce.Get(id); }

  // Mana.
  int32_t Mana() const;
  int32_t MaxMana() const { return BaseMana() + _manaTimeEffect; }
  float RecoveryMana() const;  ///< A second.
  /// What a cast costs.
  float GetMana(const Ref<DataHeroActiveSkill>& skill) const;
  float GetManaRate(const Ref<DataHeroActiveSkill>& skill) const;
  bool IsMana(const Ref<DataHeroActiveSkill>& skill) const { return _currentMana >= GetMana(skill); }
  /// Its blessing goes with it.
  void UseMana(const Ref<DataHeroActiveSkill>& skill);
  void UseMana(int32_t mana) { SpendMana(float(mana)); }
  void ResetMana() { _currentMana = float(MaxMana()); }
  void HealMana(float rate);
  bool IsBlessSkill(const Ref<DataHeroActiveSkill>& skill) const;
  /// One of these by chance; null where all are blessed.
  Ref<DataHeroActiveSkill> DrawUnblessed(const List<Ref<DataHeroActiveSkill>>& skills) const;
  void SetBlessSkill(const Ref<DataHeroActiveSkill>& skill, float reduceMana);
  void ClearBlessSkill(const Ref<DataHeroActiveSkill>& skill);

  // Cool-downs in seconds, after the battle's reductions.
  float GetCooltime(const Ref<DataHeroActiveSkill>& skill) const;
  float GetCooltime(E_ActiveSkillCategory category, int32_t id, float cooltime) const;

  // Dash.
  int32_t DashCount() const;
  float DashCoomTime() const;  ///< Seconds for one charge.
  bool IsDashReady() const { return _currentDashCooltime >= DashCoomTime(); }
  /// Also where none is ready.
  void UseDash() { ReduceDashCooltime(-DashCoomTime()); }
  void ReduceDashCooltime(float time);

  // Bonuses. Whole-number rates are thousandths.
  /// To the normal and the skill attack, without an event.
  void ApplyAttackUp(int64_t atk) override;
  void ApplyAttackUp(E_HeroAttackType type, int64_t atk);
  void ApplyAttackWeaponUp(int32_t amount);
  void ApplyCriticalSkill(int32_t amount) { _criticalSkillEffect += amount; }
  void ApplyCriticialDamageSkill(float amount);
  void ApplyMoveToAttack(int32_t amount) { _convertMoveToAttack += amount; }
  void ApplyMoveToSkill(int32_t amount) { _convertMoveToSkill += amount; }
  void ApplyMoveToAttackSpeed(int32_t amount) { _convertMoveToAtkSpeed += amount; }
  void ApplyConvertAttackToSkill(int32_t amount) { _convertAttackToSkill += amount; }
  void ApplyConvertSkillToAttack(int32_t amount) { _convertSkillToAttack += amount; }
  void ApplyHpUnderAttackUp(float rate) { _hpUnderAttackUpRate += rate; }
  void ApplyDashCooltimeReduce(float rate) { _dashCooltimeReduce += rate; }
  void ApplyManaSkillRate(E_ActiveSkillCategory category, int32_t rate);
  void ApplyActiveSkillManaReduce(int32_t skillId, float rate) { _manaReduceBySkillId.Ensure(skillId) += rate; }
  void ApplyActiveSkillManaReduce(E_ActiveSkillCategory category, float rate);
  void ApplyActiveSkillCooltimeReduce(int32_t skillId, float rate) { _cooltimeReduceBySkillId.Ensure(skillId) += rate; }
  void ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory category, float rate);
  void ApplySkillPropertyUp(SkillPropertyId id, int32_t rate);
  void ApplySamePropertyUp(SkillPropertyId id, int32_t rate);
  void ApplySkillPropertyCooltimeReduce(SkillPropertyId id, int32_t rate) {
    _skillPropertyCooltimeReduce.Add(id, rate);
  }
  void ApplyRandomSkillPowerUp(int32_t id, int32_t rate);
  void ApplyRandomSkillCooltimeReduce(int32_t id, int32_t rate);

  /// How full the mana is, each frame.
  Observable<float>& OnManaUpdate() { return _subjectManaUpdate; }
  Observable<float>& OnManaHeal() { return _subjectManaHeal; }
  /// The whole charges that are missing, and how far the one in progress has come.
  Observable<int32_t, float>& OnDashCooltime() { return _subjectDashUpdate; }

private:
  struct PropertySums {
    int32_t Get(SkillPropertyId id) const { return id.Index() < Sums.size() ? Sums[id.Index()] : 0; }
    void Add(SkillPropertyId id, int32_t amount);
    std::vector<int32_t> Sums;
  };

  /// The stat is read only where something is converted: most heroes never do, and attacks are read at each shot.
  template <class Stat>
  int64_t GainBySpeed(int32_t conversion, Stat stat) const {
    return conversion < 1 ? 0 : ConvertSpeed(conversion, (this->*stat)());
  }
  int64_t ConvertSpeed(int32_t conversion, int64_t stat) const;
  int64_t RaisedAttack(int64_t base, int64_t bonus) const;
  void ClearHeroBonuses();
  void SpendMana(float mana);
  void RechargeMana(float seconds);
  void RechargeDash(float seconds);
  int32_t MissingDashes() const;

  Ref<DataCharacterHero> _dataHero;
  float _currentMana = 0;
  float _currentDashCooltime = 0;  // seconds gathered towards all charges
  float _dashPenaltyRate = 0, _dashCooltimeReduce = 0;

  int64_t _atkSkillTimeEffect = 0, _atkDashTimeEffect = 0;
  int32_t _atkWeaponBonusTimeEffect = 0, _criticalSkillEffect = 0;
  float _criticalDamageSkillTimeEffect = 0, _hpUnderAttackUpRate = 0;
  int32_t _convertAttackToSkill = 0, _convertSkillToAttack = 0;
  int32_t _convertMoveToAttack = 0, _convertMoveToAtkSpeed = 0, _convertMoveToSkill = 0;

  Map<int32_t, float> _cooltimeReduceBySkillId, _manaReduceBySkillId, _manaReduceByBless;
  Map<E_ActiveSkillCategory, float> _cooltimeReduceBySkillCategory, _manaReduceBySkillCategory;
  Map<E_ActiveSkillCategory, float> _manaRateBySkillCategory;
  Map<int32_t, int32_t> _randomSkillPowerUp, _randomSkillCooltimeReduce;
  PropertySums _skillPropertyUp, _samePropertyUp, _skillPropertyCooltimeReduce;

  Subject<float> _subjectManaUpdate, _subjectManaHeal;
  Subject<int32_t, float> _subjectDashUpdate;
  Subscription _disposeUpdate;
};

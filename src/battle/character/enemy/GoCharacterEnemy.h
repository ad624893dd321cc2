#pragma once
#include <array>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/ICollisionAttacker.h"
#include "battle/character/enemy/EnemyStagger.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/DataCharacter.h"
#include "domain/ports/IWaveMonster.h"
#include "engine/core/Color.h"
#include "engine/core/Tween.h"
#include "master/define/CharacterEnums.h"

class DataCharacterEnemy;
class EnemySpecialSkillHandler;
class LookAtTargetForCharacter;
class ShieldGaugeBar;
class ShieldHp;

/// A monster or a boss. Its factory pools it, its manager places and starts it, and then its tree drives it.
class GoCharacterEnemy : public GoCharacterBase, public IWaveMonster {
public:
  GoCharacterEnemy();
  ~GoCharacterEnemy() override;

  // ---- Life
  Task<> InitializeAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager) override;
  const Ref<DataCharacterEnemy>& DataEnemy() const { return _cachedDataEnemy; }
  bool IsBoss() const;
  bool IsMonsterType(E_MonsterType type) const;
  /// Any of them; `All` is everybody's.
  bool IsMonsterType(const List<E_MonsterType>& types) const;
  E_Team MyTeam() const override { return _myTeam; }
  void SetMyTeam(E_Team team) override { _myTeam = team; }
  bool IsDie() const override { return GoCharacterBase::IsDie(); }
  /// Sets it aside, alive, and brings it back.
  void HideForSystem();
  void ShowForSystem();
  void ReleaseForSceneMove() override;

  // ---- Mind
  Task<> StartLogicAsync() override;
  void PauseLogic() override;
  void ResumeLogic() override;
  void StopLogic() override;
  bool IsStartAI() const { return _now.IsStartAI; }
  Observable<>& OnStartAI() { return _subjectOnStartAI; }
  bool IsExistTarget() const override { return true; }
  void Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation) override;
  float LookAtRotationSpeed() const override;

  // ---- Attacks
  bool CanAttack() const override { return true; }
  bool IsTargetTag(std::string_view tag) const override { return tag == "Player" || tag == "Supporter"; }
  int32_t KnockBackPower() const override { return _motor->BodyKnockBackPower; }
  Task<> AttackAsync(int32_t index, Handle<GoCharacterBase> target) override;
  void SetAttackSkill(int32_t index, float attackRate) override;
  void ClearAttackSkill() override;
  /// Of the motion of that attack, as a factor on its own.
  void SetAttackSpeed(int32_t index, float rate);
  /// The first one where it has no such.
  Ref<DataMissileScript> GetSkill(int32_t index) const override;
  void ShootMissile(Ref<DataMissileScript> script, Vec3 position, Handle<Node> bone) override {
    Fire(script, position, bone, 1);
  }
  Ref<DamageParameter> GetDamageParam(float attackRate) override;
  void Reinforce(float attack, float hp) override;

  // ---- Summons
  /// Its whole group, in a ring around it.
  Task<> SummonAsync();
  /// One of the group at each of these, as far as they reach.
  Task<> SummonAsync(List<Vec3> positions);
  /// Those that live.
  int32_t CurrentSummonMonsterCount() const { return _now.SummonCount; }

  // ---- Hits
  /// It is beside itself until the fight is over.
  void SetRaging() { _now.IsRaging = true; }
  bool IsRaging() const { return _now.IsRaging; }
  /// While it is set, no hit holds it.
  void SetSuperArmor(bool enable) { _now.IsSuperArmor = enable; }
  /// Hits hold it only between the end of an attack and its next move.
  bool IsStopByDamage() const { return !_now.IgnoreStopByDamageForAttack && !_now.IsSuperArmor; }
  /// Null without one.
  const Ref<::ShieldHp>& ShieldHp() const { return _shield; }
  void SetShield(int64_t hp, float regenSpeed, float regenWaitTime, bool isBoss);
  void SetNoDie(int32_t divisionCount);
  /// The layers of a boss's gauge.
  void SetHpDivisionCount(int32_t count);
  /// Plays in place of the usual death, in this life.
  void SetCustomDieAnimation(std::function<Task<>()> function) { _now.CustomDieAnimation = std::move(function); }
  /// Comes as the death begins to show, whichever death that is.
  void AddLastShot(std::function<void()> shoot) { _now.LastShots.push_back(std::move(shoot)); }
  bool IsDieAniProcess() const { return _now.IsDieAniProcess; }
  /// Its death does something.
  bool HasLastAct() const { return _now.CustomDieAnimation || !_now.LastShots.empty(); }
  bool IsLastActPlaying() const { return _now.IsDieAniProcess && HasLastAct(); }
  /// The usual death: a boss's takes its time.
  Task<> FallAsync() { return IsBoss() ? DieAsBossAsync() : DieAsMinionAsync(); }
  /// The skill acts until the enemy leaves the field.
  void Hold(Ref<EnemySpecialSkillHandler> skill);
  void LeaveField();

  // ---- Look
  void Targeting();
  void UnTargeting();
  /// Pulses until the reset.
  void SetReinforceColorAnimation(Color colour);
  void ResetReinforceColor();
  void ResetBaseColor() override;

private:
  /// What each life begins without.
  struct MonsterState {
    std::vector<Ref<EnemySpecialSkillHandler>> SpecialSkills;
    EnemyStagger Stagger;
    Ref<DataMissileScript> CurrentSkill;
    std::function<Task<>()> CustomDieAnimation;
    std::vector<std::function<void()>> LastShots;
    int32_t SummonCount = 0;
    float AttackRate = 1, SinceDamage = 0;
    bool IgnoreStopByDamageForAttack = false, IsSuperArmor = false, IsStartAI = false;
    bool IsDieAniProcess = false, IsReleased = false, IsRaging = false;
  };

  const DataCharacterEnemy* EnemyData() const override { return _cachedDataEnemy.get(); }
  bool IsShieldDown() const override;
  bool WouldDieOf(int64_t damage) const override;
  bool CheckOutBound() const override;
  Observable<>& OnDeathBegun() override { return _subjectDeathBegun; }
  void FirstSetting() override;
  Handle<HpGaugeBar> CreateHpBar(Ref<DataCharacter> data) override;
  /// A boss is hit without end, and fills much of the screen.
  float FlashPause() const override { return IsBoss() ? 1 : GoCharacterBase::FlashPause(); }
  void Update() override;

  void ForgetLastFight();
  /// Marked as this enemy's, for who is guarded against such.
  Ref<DamageParameter> MakeDamage(E_DamageType type, int64_t attack, float rate = 1) const;
  void MakeDamageParams();
  void WatchHealth();
  void RevealHpBar();
  void ShowShieldGauge(bool isBoss);
  void OnShootEvent(int32_t skillIndex, const Handle<Node>& bone);
  void Fire(const Ref<DataMissileScript>& script, Vec3 position, const Handle<Node>& bone, float rate);

  void OnDamageProcess(ICollisionAttacker& attacker, const DamageParameter& attack,
                       const DamageResult& result) override;
  void PushBack(const ICollisionAttacker& attacker);
  void StopByDamage(float time);
  void ShakeModel(float seconds);
  void StopShake();
  void CreateDamageTextPosition();
  void ShowDamageText(const DamageInfo& hit);
  void Collapse();
  Task<> DieAnimationAsync() override;
  Task<> DieAsBossAsync();
  Task<> DieAsMinionAsync();
  bool IsStillIn(int32_t life) const { return !IsDestroyed() && LifeNumber() == life && !_now.IsReleased; }

  Task<> ChooseShadowAsync();
  void SetReinforceColor(Color colour);

  Ref<DataCharacterEnemy> _cachedDataEnemy;
  Ref<DamageParameter> _damageParamForShoot;
  Ref<::ShieldHp> _shield;
  Handle<ShieldGaugeBar> _shieldGaugeBar;
  Handle<LookAtTargetForCharacter> _customLookAtHeadTransform;
  Handle<Node> _targetMark, _meshShadow, _ownShadow;
  E_Team _myTeam = E_Team::Enemy;
  MonsterState _now;
  float _ownMass = 1;
  Vec3 _characterModelingLocalPosition{0};
  std::array<Vec3, 16> _damageTextPositions{};
  std::optional<Tween> _shakeTweener, _twReinforceColor;
  Subscription _disposeShoot, _disposeSummon;
  Subject<> _subjectOnStartAI, _subjectDeathBegun;
};

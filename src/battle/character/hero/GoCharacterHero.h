#pragma once
#include <utility>
#include <vector>

#include "battle/character/GoCharacterBase.h"
#include "domain/ports/ISkillOwner.h"
#include "engine/core/Color.h"
#include "engine/core/Routine.h"

enum class E_ActiveSkillCategory : int32_t;
enum class E_HeroAttackType : int32_t;
enum class E_Team : int32_t;
class BehaviourTree;
class CharacterStatusHero;
class CharacterWeaponAttacher;
class CooltimeManager;
class DataEquipWeapon;
class DataHeroActiveSkill;
class DataHeroSkill;
class DataMonsterDamageBonus;
class GoCharacterEnemy;
class GoTargeting;
class HeroAttack;
class HeroCasting;
class HeroControl;
class HeroDamageMeter;
class HeroDash;
class HeroSkillManager;
class IHeroController;

/// A hero on the field: one of the player's, or the league's opponent. It fights by itself in attack mode, which the
/// player's finger, a dash or a cast interrupt, and tells all that it does on its streams. Its team adds it to a figure
/// and sets it up, once; the work is done by the parts that it owns.
class GoCharacterHero : public GoCharacterBase, public ISkillOwner {
public:
  /// The tens of the number that an attack motion's event carries; the ones choose the weapon's missile.
  enum class AnimationEventAttackType { NormalAttack, Skill, DashAttack };
  /// Key 0 is the weapon, any other the id of a main skill.
  using DamageMeterRow = std::pair<int32_t, int64_t>;

  /// What drives it: one at a time.
  enum class Mode {
    Released,  ///< Nothing any more: its scene ends.
    Taken,     ///< Nothing until control is given back.
    Halted,    ///< Nothing until it is sent to fight. All that follow need one who can act.
    Fights,    ///< Its tree.
    Steered,   ///< The player's finger.
    Walks,     ///< It goes to where the player has tapped.
    Dashes,
    Casts  ///< A skill with a motion.
  };

  GoCharacterHero();
  ~GoCharacterHero() override;

  // ---- Parts
  Ref<DataCharacterHero> DataHero() const override;
  const Ref<CharacterStatusHero>& StatusHero() const { return _statusHero; }
  const Ref<::HeroSkillManager>& HeroSkillManager() const { return _heroSkillManager; }
  const Ref<CooltimeManager>& Cootime() const { return _cooltimeManager; }
  const Handle<CharacterWeaponAttacher>& WeaponAttacher() const { return _weaponAttacher; }
  /// Where icons go over its HP bar; null without a bar.
  Handle<Node> HeadIconRoot() const;
  std::string ToString() const;

  // ---- Life
  Task<> InitializeAsync(Ref<DataCharacter> dataCharacter, Handle<MissileManager> missileManager) override;
  E_Team MyTeam() const override { return _myTeam; }
  /// Its weapon and active skills change sides too; passive skills that have fired stay on theirs.
  void SetMyTeam(E_Team team) override;
  /// Makes it an opponent, with a red rim.
  void SetEnemy(E_Team team);
  bool IsActive() const override { return !IsDie(); }
  bool IsTargetTag(std::string_view tag) const override { return false; }
  /// From now on it keeps its skills and its weapon, whatever happens to its data.
  void IgnoreEventForBossStage() { _growth.Dispose(); }
  /// Gives each new active skill of its data a cool-down.
  void UpdateActiveSkills();
  void ApplyMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus);
  void RemoveMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus);
  Task<> ChangeWeaponAsync(Ref<DataEquipWeapon> weapon);
  Task<> ReviveAsync(float hpRate, bool invincibility);
  void ReleaseForSceneMove() override;
  /// Leaves the bare figure.
  void RemoveAllComponents();

  // ---- Mind
  /// The tree of attack mode from now on, by its name below "BehaviourTree/".
  Task<> SetAI(std::string ai);
  Task<> StartSupportAI();
  void StopFollowAI();
  Task<> StartLogicAsync() override;
  void PauseLogic() override;
  void ResumeLogic() override;
  void StopLogic() override;
  void ResetLogic() override;
  /// Halts it, and ends its knock-back and flash.
  void StopAllCoroutineByLark();

  // ---- Look
  float HeadTrmCustomHeight() const override { return 0.3f; }
  /// It keeps its bar through death.
  void ReleaseHpBar() override {}
  Task<> SetShadowRenderAsync(bool isMyTeam);
  void SetLevitationMode();
  /// Weapon, layer and motions as they were at first.
  Task<> ChangeNormalAsync();
  void HideCharacter();
  void ShowCharacter();

  // ---- Target
  /// Its target; where that has fallen, or is the reaper, it takes the best there is. Null without any foe.
  const Handle<GoCharacterBase>& LiveTarget();
  /// The gap between both bodies; 99 without a target.
  float GetDistanceTarget(Handle<GoCharacterBase> target) const;
  float AttackRange() const override;
  bool IsAttackRange(Handle<GoCharacterBase> target, float addDistance) const override;
  bool IsExistTarget() const override { return true; }
  bool CanAttack() const override { return true; }

  // ---- Attacks
  /// Lets its tree fight. It keeps a target that it has, unless told to look for the best.
  void AttackMode(bool isFindTarget);
  Task<> AttackAsync(int32_t index, Handle<GoCharacterBase> target) override;
  void ChargeAttack();
  /// Fires while it walks, where the tables allow it, until attack mode begins again.
  void StartAutoAttack();
  Ref<DataMissileScript> GetSkill(int32_t index) const override;
  /// Fires with the next normal attack, once.
  void SetInjectionMissile(Ref<DataMissileScript> dataMissileScript);
  void ApplyAttackSpeed(int32_t speed) override;
  /// Hastens the first attack motion; a lower rate than the present one is ignored.
  void SetAttackSpeedForChargeShot(float rate);
  void ResetAttackSpeedForChargeShot();

  // ---- Shots. Without any foe nothing is fired. Bones and shooters may be null.
  void ShootMissile(Ref<DataMissileScript> skill, Vec3 pos, Handle<Node> shootBone) override;
  struct Shot;
  void ShootMissile(const Ref<::MissileShooter>& shooter, const Ref<DataMissileScript>& missile, Vec3 pos,
                    Handle<Node> shootBone, const Shot& shot);
  void ShootWeaponMissile(const Ref<DataMissileScript>& missile, Vec3 pos, Handle<Node> bone,
                          const Ref<::MissileShooter>& shooter, float damageRate, bool isAutoAttack);
  void ShootSkillMissile(int32_t key, E_ActiveSkillCategory category, const Ref<DataMissileScript>& data, Vec3 pos,
                         Handle<Node> shootBone, float damageRate, E_HeroAttackType heroAttackType);
  void ShootSkillMissile(const Ref<DataHeroActiveSkill>& skill, const Ref<DataMissileScript>& data, Vec3 pos,
                         Handle<Node> shootBone, float damageRate);
  Ref<DamageParameter> GetDamageParam(float attackRate) override;
  Ref<DamageParameter> GetDamageParam(E_HeroAttackType attackType, E_ActiveSkillCategory category, float damageRate,
                                      bool isWeaponAttack);
  /// Brings one that lasts up to the hero's present stats.
  void UpdateDamageParam(const Ref<DamageParameter>& damageParameter, E_HeroAttackType attackType,
                         E_ActiveSkillCategory category) const;
  int64_t GetResultAttackSkill(E_ActiveSkillCategory category) const;

  // ---- Who is credited with damage and kills: each skill has a shooter of its own.
  Ref<::MissileShooter> GetActiveMissileShooter(int32_t key);
  Ref<::MissileShooter> GetShooterForHeroSkill(const Ref<DataHeroSkill>& skill);
  /// Null where no skill of this group has fired.
  Ref<::MissileShooter> GetShooterForRandomAbility(int32_t randomAbilityGroupId) const;
  List<Ref<::MissileShooter>> ActiveSkillShooters() const;
  /// For damage that no shooter counts; group 0 is ignored.
  void AddCustomDamageCollect(int32_t randomAbilityGroupId, int64_t damage);
  int64_t GetCustomDamageCollect(int32_t randomAbilityGroupId) const;
  std::vector<DamageMeterRow> GetDamageMeterList() const;
  /// Key, damage, key, damage …
  List<int64_t> GetDamageMeterForLog() const;
  void ClearDamageMeter();
  void CheckDps(bool enable);

  // ---- Moving
  void Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation) override;
  void SetMoveAnimationSpeed(float speedRate, float power) override;
  /// Ends when it fights again, or the dash was cut short. Nothing while another runs or it isn't ready.
  Task<> Dash(Vec3 targetposition, float speed) override;
  bool IsDash() const { return _mode == Mode::Dashes; }
  /// It dashes, or walks to where the player has tapped.
  bool IsOnItsWay() const { return _mode == Mode::Walks || _mode == Mode::Dashes; }
  /// The player holds the pad.
  bool IsSteered() const { return _mode == Mode::Steered; }
  void AutoDash();
  void StopAutoDash();
  /// It fights, and follows the player's finger.
  void ControlOn(Handle<IHeroController> controller);
  /// From now on it does nothing, whatever it is told, until the next `ControlOn`.
  void ControlOff();
  bool IsControlOff() const { return _mode <= Mode::Taken; }
  /// It lives, is in its senses and wasn't halted by the battle.
  bool CanAct() const;
  Handle<IHeroController> Controller() const;
  static Vec3 ConvertMoveDirection(Vec2 input) { return {input.x, 0, input.y}; }

  // ---- Active skills
  /// Nothing while it can't act, another cast plays or mana lacks. The cool-down is the caller's business.
  Task<> SkillAsync(Ref<DataHeroActiveSkill> skill);
  /// Ends the cast of this skill where it is held.
  void ActiveSkillTouchUp(const Ref<DataHeroActiveSkill>& skill);
  void ForceStopActiveSkill();
  bool IsPlayingSkill() const;
  /// Whether its mind casts.
  bool UsesSkills() const { return _usesSkills; }
  void SetUsesSkills(bool does) { _usesSkills = does; }
  /// From its next cast on, the skill of this id fires another script: of several that are set, the latest.
  void ChangeActiveSkillMissileScript(int32_t id, std::string script, int32_t damage, E_HeroAttackType attackType,
                                      bool noMotion);
  void ClearChangeActiveSkillMissileScript(int32_t id, const std::string& script);

  // ---- Hits and heals
  void OnDamageProcess(ICollisionAttacker& attacker, const DamageParameter& attack,
                       const DamageResult& result) override;
  Task<> KnockbackProcess(Vec3 direction, float power, float time);
  float GetDamageReduce(const DamageTypeSet& damageTypes) const override;
  void InvincibilityByBattleFieldItem();
  void ApplyRecveryHp() override;
  void RecoveryHpCustom(int64_t hp);
  void HealByRateLikeRecoveryHp(float rate);
  void HealMana(float rate);

  // ---- Streams
  Observable<Handle<GoCharacterHero>>& OnRevive() { return _subjectRevive; }
  /// Before its missiles are made: the target where that is a monster, where they start, and the motion's number.
  Observable<Handle<GoCharacterEnemy>, Vec3, int32_t>& OnNormalAttackStart() { return _subjectNormalAttackStart; }
  Observable<>& OnNormalAttackEnd() { return _subjectNormalAttackEnd; }
  Observable<int32_t, Vec3>& OnAutoAttackStart() { return _subjectAutoAttackStart; }
  Observable<>& OnShootDash() { return _subjectShootDash; }
  Observable<>& OnActiveSkill() { return _subjectActiveSkill; }
  Observable<>& OnActiveSkillEnd() { return _subjectActiveSkillEnd; }
  // When mana for a skill has been spent, in this order.
  Observable<Ref<DataHeroActiveSkill>>& OnActiveSkillForHeroSkill() { return _subjectForHeroSkill; }
  Observable<Ref<DataHeroActiveSkill>>& OnActiveSkillForMissileProb() { return _subjectForMissileProb; }
  Observable<Ref<DataHeroActiveSkill>>& OnActiveSkillForMissileByHoldRepeat() { return _subjectForHoldRepeat; }
  Observable<>& OnControlOn() { return _subjectControlOn; }
  Observable<>& OnControlOff() { return _subjectControlOff; }
  /// Each step, whoever asked for it. The three that follow tell only of what the player steers.
  Observable<>& OnMove() { return _subjectMove; }
  Observable<>& OnMoveStart() { return _subjectMoveStart; }
  Observable<>& OnMoveControl() { return _subjectMoveControl; }
  Observable<>& OnMoveEnd() { return _subjectMoveEnd; }
  Observable<>& OnDashStart() { return _subjectDashStart; }
  Observable<>& OnDash() { return _subjectDash; }
  Observable<>& OnDashEnd() { return _subjectDashEnd; }
  Observable<Handle<GoCharacterBase>>& OnKillByActiveSkill() { return _subjectKillByActiveSkill; }
  Observable<Handle<GoCharacterBase>>& OnKillByHeroSkill() { return _subjectKillByHeroSkill; }
  Observable<Handle<GoCharacterBase>>& OnKillByWeapon() { return _subjectKillByWeapon; }
  /// After any of those three.
  Observable<Handle<GoCharacterBase>>& OnKill() { return _subjectKill; }

  // For skills that act in the hero's name.
  void SendAutoAttack(int32_t index, Vec3 shootpos) { _subjectAutoAttackStart.Send(index, shootpos); }
  void SendKillEnemyByActive(Handle<GoCharacterBase> c) { SendKill(_subjectKillByActiveSkill, c); }
  void SendActiveSkillEventForHeroSkill(const Ref<DataHeroActiveSkill>& skill) { _subjectForHeroSkill.Send(skill); }
  void SendActiveSkillEventForMissileProb(const Ref<DataHeroActiveSkill>& skill) { _subjectForMissileProb.Send(skill); }
  void SendActiveSkillEventForMissileByHoldRepeat(const Ref<DataHeroActiveSkill>& skill) {
    _subjectForHoldRepeat.Send(skill);
  }

  // ---- What its skills gain in this battle
  int32_t GetSkillPropertyUp(SkillPropertyId property) const override;
  int32_t GetSamePropertyUp(SkillPropertyId property) const override;
  int32_t GetSkillPropertyCooltimeReduce(SkillPropertyId property) const override;
  int32_t GetRandomSkillPowerUp(int32_t group) const override;
  int32_t GetRandomSkillCooltimeReduce(int32_t group) const override;

private:
  friend class HeroAttack;
  friend class HeroCasting;
  friend class HeroControl;
  friend class HeroDamageMeter;
  friend class HeroDash;

  /// The only way from one mode to another: ends all that the old one has begun. With an `errand` the new one lasts
  /// until that sends the hero elsewhere. False where it doesn't begin.
  bool Enter(Mode next);
  bool Enter(Mode next, Routine errand);

  Ref<CharacterStatus> CreateStatusManager(Ref<DataCharacter> dataCharacter) override;
  Handle<HpGaugeBar> CreateHpBar(Ref<DataCharacter> dataCharacter) override;
  bool CanRevive() const override { return true; }
  float OwnHeight() const override;
  float FlashPause() const override { return 1; }
  void OnDestroy() override;

  void FollowSkillSources();
  Task<> MakeTargetMarkAsync();
  Task<> TakeMotionsOfAsync(Ref<DataEquipWeapon> weapon);
  void ShowWeaponMotions();
  void StandOut();
  void KeepUp();
  bool OutlivesTheBeaten() const;
  void Fall();
  /// Takes the best target there is, which may be none.
  void SearchTarget();
  /// Null hides it. A rival's aim isn't marked: the player would take the mark for their own.
  void ShowTargetMark(Handle<GoCharacterBase> on);
  void SendKill(const Subject<Handle<GoCharacterBase>>& cause, Handle<GoCharacterBase> victim);

  Ref<DataCharacterHero> _dataHero;
  Ref<CharacterStatusHero> _statusHero;
  Ref<::HeroSkillManager> _heroSkillManager;
  Ref<CooltimeManager> _cooltimeManager;
  Ref<HeroAttack> _attack;
  Ref<HeroDash> _dash;
  Ref<HeroCasting> _casting;
  Ref<HeroControl> _control;
  Ref<HeroDamageMeter> _meter;
  Ref<BehaviourTree> _attackTree;
  Handle<Routine::State> _errand;
  Mode _mode = Mode::Halted;
  Handle<CharacterWeaponAttacher> _weaponAttacher;
  Handle<GoTargeting> _targeting;

  Subscriptions _growth;  // what it hears of the changes that the player makes

  E_Team _myTeam{};
  Color _rimColor;
  bool _isLevitation = false, _usesSkills = true;

  Subject<Handle<GoCharacterHero>> _subjectRevive;
  Subject<Handle<GoCharacterEnemy>, Vec3, int32_t> _subjectNormalAttackStart;
  Subject<int32_t, Vec3> _subjectAutoAttackStart;
  Subject<> _subjectNormalAttackEnd, _subjectShootDash, _subjectActiveSkill, _subjectActiveSkillEnd;
  Subject<Ref<DataHeroActiveSkill>> _subjectForHeroSkill, _subjectForMissileProb, _subjectForHoldRepeat;
  Subject<> _subjectControlOn, _subjectControlOff;
  Subject<> _subjectMove, _subjectMoveStart, _subjectMoveControl, _subjectMoveEnd;
  Subject<> _subjectDashStart, _subjectDash, _subjectDashEnd;
  Subject<Handle<GoCharacterBase>> _subjectKillByActiveSkill, _subjectKillByHeroSkill, _subjectKillByWeapon;
  Subject<Handle<GoCharacterBase>> _subjectKill;
};

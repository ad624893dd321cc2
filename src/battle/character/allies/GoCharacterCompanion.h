#pragma once
#include "battle/character/GoCharacterBase.h"
#include "master/define/CharacterEnums.h"

enum class E_DamageType : int32_t;
class GoCharacterHero;

/// What pets and supporters have in common: they follow a master, take their strength and their side from it, and
/// credit it with their hits. Whoever makes one calls `SetMaster`, `SetAiTarget` and `StartAI`; then its tree moves it.
/// Its timers run on the player's time, whatever its side.
class GoCharacterCompanion : public GoCharacterBase {
public:
  /// Its hits count for the hero's ability group of this key; 0 for none. One that rests as its master has fallen goes
  /// on for a new one; any other tree that has stopped stays so.
  void SetMaster(Handle<GoCharacterHero> hero, int32_t keyForDamageCollect);
  /// Its hits go on to count for the group that they did.
  void PassTo(Handle<GoCharacterHero> hero) { SetMaster(std::move(hero), _keyForDamageCollect); }
  const Handle<GoCharacterHero>& MasterHero() const { return _parentHero; }
  /// Takes its stats from the hero anew.
  virtual void UpdateMaster(Handle<GoCharacterHero> hero) = 0;
  /// When that one has died, the nearest monster follows.
  void SetAiTarget(Handle<GoCharacterBase> character) override;
  Task<> StartAI();
  /// From now on it fights for this hero, the best foe first.
  void Serve(Handle<GoCharacterHero> master, int32_t keyForDamageCollect);
  /// A skill has brought it: it goes with the skill.
  bool IsSummoned() const { return _isSummoned; }
  void PauseLogic() override;
  void ResumeLogic() override;
  void StopLogic() override;
  void Stop() override;

  E_Team MyTeam() const override { return _myTeam; }
  void SetMyTeam(E_Team team) override;
  bool IsTargetTag(std::string_view tag) const override;
  float LookAtRotationSpeed() const override { return 10; }
  Ref<DamageParameter> DamageParam() const override { return nullptr; }

  bool IsExistTarget() const override;
  bool CanAttack() const override;
  bool CanSpecialSkill() const;
  /// Lasts as long as its attack speed says, whatever the motion. Nothing while another one runs.
  Task<> AttackAsync(int32_t index, Handle<GoCharacterBase> target) override;
  void SetAttackSkill(int32_t index, float attackRate) override;
  /// Above 1 the special attack, where it has one.
  Ref<DataMissileScript> GetSkill(int32_t index) const override;
  void ShootMissile(Ref<DataMissileScript> script, Vec3 position, Handle<Node> bone) override {
    Fire(script, position, bone, 1);
  }
  Ref<DamageParameter> GetDamageParam(float attackRate) override;
  void ApplyAttackSpeed(int32_t speed) override;

protected:
  /// How a row of its table fights. Times are seconds.
  struct Habits {
    std::string AI;
    Ref<DataMissileScript> Script, SpecialScript;
    float AttackCooltime = 0, SpecialCooltime = 0, SpecialStartCooltime = 0;
    bool UsesSkillAttack = false;  ///< It grows with its master's skill attack, not with the normal one.

    template <class Data>
    static Habits Of(const Data& data) {
      auto& row = *data.Master();
      return {row.AI,
              data.MissileScript(),
              data.SpecialMissileScript(),
              row.AttackCooltime,
              data.SpecialCooltime(),
              data.StartSpecialCooltime(),
              row.HeroAttackType != 0};
    }
  };

  Task<> SetUpAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager, Habits habits);
  /// The hero's attack with its bonus for companions.
  int64_t AttackLentBy(const GoCharacterHero& hero) const;
  /// After its data has changed.
  void RenewAttack();
  Ref<DamageParameter> MakeDamageParam(E_DamageType type, int64_t attack);
  void CreditMaster(int64_t damage) const;

  /// A new master's stats and side have been taken.
  virtual void OnBound(GoCharacterHero& hero) {}
  /// Its tree has just started.
  virtual Task<> OnStartedAsync() { co_return; }
  /// The moment of its motion at which the attack acts.
  virtual void OnShootEvent(Handle<Node> bone);
  /// Once a frame, with the seconds that have passed for the player.
  virtual void Tick(float seconds);

  Habits _habits;
  Ref<DamageParameter> _damageParamForShoot;
  Handle<GoCharacterHero> _parentHero;
  int32_t _keyForDamageCollect = 0;

private:
  void Fire(const Ref<DataMissileScript>& script, Vec3 position, const Handle<Node>& bone, float rate);
  Task<> ReplaceMarkAsync();
  void FollowMastersFate(GoCharacterHero& hero);
  void EndMourning();
  /// Alive; of any side but its own.
  Handle<GoCharacterBase> ClosestFoe() const;

  E_Team _myTeam = E_Team::Player;
  Ref<DataMissileScript> _currentSkill;
  float _currentAttackRate = 1;
  Handle<Node> _mark;
  Subscriptions _disposeMaster;
  Subscription _disposeShoot, _disposeTargetDie;
  float _curAttackCool = 0, _secondsToSpecial = 0;
  bool _attackIng = false, _isSummoned = false, _mourns = false;
};

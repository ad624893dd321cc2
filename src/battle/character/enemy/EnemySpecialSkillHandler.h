#pragma once
#include <functional>

#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

class DataEnemySpecialSkill;
class DataMissileScript;
class DamageParameter;
class GoCharacterEnemy;
class MissileShooter;
struct EnemySpecialSkillMaster;

/// Binds one special skill to one life of one enemy, which holds it until it leaves the field. What the skill has made
/// goes with it.
class EnemySpecialSkillHandler : public Object {
public:
  /// Makes a handler of the skill's kind and applies it.
  static void Execute(Ref<DataEnemySpecialSkill> data, Handle<GoCharacterEnemy> enemy);

  EnemySpecialSkillHandler();
  ~EnemySpecialSkillHandler() override;

  const Ref<DataEnemySpecialSkill>& Data() const { return _data; }

protected:
  /// Where a shot starts and what it carries: all that it needs of an enemy that may have gone when it is fired.
  struct Shot {
    Vec3 From, Centre;
    Ref<DamageParameter> Damage;
  };

  virtual void Apply(GoCharacterEnemy& enemy) = 0;

  const EnemySpecialSkillMaster& Row() const;
  GoCharacterEnemy& Enemy() const { return *_enemy; }
  /// False once the figure has gone, or lives another life: to be asked after each wait.
  bool IsSameLife() const;
  void PlayActiveEffect(Vec3 position) const;

  void Keep(Subscription subscription) { _subscriptions.Add(std::move(subscription)); }
  /// With the frame's seconds for the enemy's side, until `StopSteps` or its death.
  void EachFrame(std::function<void(float)> step);
  void StopSteps() { _steps.Dispose(); }
  /// Once, before the death animation.
  void AtDeathBegin(std::function<void()> call);

  /// For the kinds that fire the script that their row names.
  void MakeShooter(bool outlastsDeath);
  Shot PrepareShot(float attackRate) const;
  void ShootAtHero(const Shot& shot) const;
  void Shoot(const Shot& shot, Vec3 direction) const;

  static float Thousandths(int32_t value) { return float(value) * 0.001f; }

private:
  Ref<DataEnemySpecialSkill> _data;
  Handle<GoCharacterEnemy> _enemy;
  int32_t _life = 0;
  Subscription _steps;
  Subscriptions _subscriptions;
  Ref<MissileShooter> _missileShooter;
  Ref<DataMissileScript> _script;
};

#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

enum class E_HeroAttackType : int32_t;
class DataMissileScript;
class DataMissileSkill;
class GoCharacterHero;
class MissileShooter;
class Node;
struct AnimationEvent;

/// What a hero's attacks do: the shots that its motions fire, and how fast they play.
class HeroAttack : public Object {
public:
  explicit HeroAttack(Handle<GoCharacterHero> hero);
  ~HeroAttack() override;

  void StartAutoAttack();
  void StopAutoAttack() { _disposeAutoAttack.Dispose(); }

  void RegistAnimationEvent();
  void Inject(Ref<DataMissileScript> script);
  /// The hero's missile skills that count for a shot of this type.
  const List<Ref<DataMissileSkill>>& MissileSkillsFor(E_HeroAttackType attackType);

  /// `speed` is in hundredths of attacks a second.
  void ApplyAttackSpeed(int32_t speed);
  /// Applies the hero's speed where it has changed. Gear, skills, levels and the pace of its feet all feed it.
  void KeepPace();
  float ChargeShotRate() const { return _attackSpeedForChargeShot; }
  void SetChargeShotRate(float rate);

private:
  void OnMotionEvent(const AnimationEvent& event, Handle<Node> bone);
  void FireNormalAttack(int32_t index, Vec3 position, Handle<Node> bone);
  void ApplySkillMotionSpeeds();

  Handle<GoCharacterHero> _hero;
  List<Ref<DataMissileScript>> _injectionMissilies;
  List<Ref<DataMissileSkill>> _filteredFrom = nullptr, _forActiveSkills;
  int32_t _attackSpeed = 0;
  float _attackSpeedForChargeShot = 0;
  Subscription _disposeShoot, _disposeAutoAttack;
};

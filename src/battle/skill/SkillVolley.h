#pragma once
#include <vector>

#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Handle.h"
#include "engine/core/Task.h"
#include "engine/core/Vector.h"

enum class E_Team : int32_t;
class GoCharacterBase;
class GoCharacterHero;

using SkillTargets = std::vector<Handle<GoCharacterBase>>;

/// A side's living foes less than 10 units from a point, and the ways in which skills choose among them.
class NearbyEnemies {
public:
  /// `Rounded` measures in whole units, so that its reach ends at 9.5.
  enum class Edge { Exact, Rounded };

  NearbyEnemies(E_Team team, Vec3 origin, Edge edge);
  static bool IsNear(float distance, Edge edge);

  /// At random, each at most once.
  SkillTargets Distinct(int32_t count) const;
  /// At random, with repeats.
  SkillTargets Drawn(int32_t count) const;
  /// A boss, then the others in the order of the field. A single target that is no boss is a random one.
  SkillTargets BossFirst(int32_t count) const;

private:
  SkillTargets _enemies;
};

/// What a passive skill is about to fire. Shots start a unit above the hero unless a place is given, and fly on
/// whatever becomes of the skill.
struct SkillVolley {
  /// Along the ground. Rows tell it by its number.
  enum class Heading { AtTarget, Ahead, Back };

  Handle<GoCharacterHero> Hero;
  Ref<MissileShooter> Shooter;
  Ref<DataMissileScript> Script;
  Ref<DamageParameter> Damage;

  Vec3 Muzzle() const;
  void Fire(Vec3 from, Vec3 direction, Node& target) const;
  void FireAt(const GoCharacterBase& target) const { FireAt(target, Muzzle()); }
  /// In the direction in which the hero sees the target.
  void FireAt(const GoCharacterBase& target, Vec3 from) const;
  void FireAtEach(const SkillTargets& targets) const;
  void FireLevel(const SkillTargets& targets, Heading heading, Vec3 from) const;
  /// With a count of 0 at the hero's target, and false where it has none. Else at so many enemies around the origin:
  /// at different ones at once, or with a pause between the shots at any.
  bool FireAround(Vec3 origin, int32_t count, int32_t pauseMs) const;
};

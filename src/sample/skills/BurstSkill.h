#pragma once
#include "sample/skills/Skill.h"

/// Bursts among the monsters, once or in many places one after the other, and throws them away from the middle or, with
/// a push below zero, towards it.
class BurstSkill : public Skill {
public:
  bool Cast() override;

private:
  Routine Burst();

  std::string _effect;  // the prefab's path below "Prefab/"
  int32_t _count = 1;
  float _every = 0.08f;  // seconds between two bursts
  float _radius = 3;
  int32_t _damage = 900;
  float _push = 10;
  FIELDS(_effect, _count, _every, _radius, _damage, _push)
};

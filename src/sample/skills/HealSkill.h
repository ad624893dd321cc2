/*
 * Gives all heroes the same amount of health, once one needs it.
 */
#pragma once
#include "sample/skills/Skill.h"

/// Heals all heroes.
class HealSkill : public Skill {
public:
  bool Cast() override;

private:
  int32_t _amount = 1200;
  FIELDS(_amount)
};

#pragma once
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/skill/SkillKinds.h"

enum class E_EnemySpecialSkill : int32_t;

using EnemySpecialSkillKinds = SkillKinds<E_EnemySpecialSkill, EnemySpecialSkillHandler>;

// One for each file of kinds.

/// Splitting, last shots and explosions.
void AddEnemyDeathSkills(EnemySpecialSkillKinds& kinds);
/// What comes again and again.
void AddEnemyTimedSkills(EnemySpecialSkillKinds& kinds);
/// What an enemy has for all its life.
void AddEnemyTraits(EnemySpecialSkillKinds& kinds);

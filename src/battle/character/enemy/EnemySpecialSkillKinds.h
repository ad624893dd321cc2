#pragma once
#include "engine/core/Ref.h"
#include "master/define/CharacterEnums.h"

class EnemySpecialSkillHandler;

// Each makes the handlers of its own file's kinds, and answers null for the others.

/// Splitting, last shots and explosions.
Ref<EnemySpecialSkillHandler> MakeEnemyDeathSkill(E_EnemySpecialSkill kind);
/// What comes again and again.
Ref<EnemySpecialSkillHandler> MakeEnemyTimedSkill(E_EnemySpecialSkill kind);
/// What an enemy has for all its life.
Ref<EnemySpecialSkillHandler> MakeEnemyTrait(E_EnemySpecialSkill kind);

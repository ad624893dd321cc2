#pragma once

#include "engine/core/Handle.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"

class DataEnemySpecialSkill;
class GoCharacterEnemy;

/// Binds one special skill to one life of one enemy.
class EnemySpecialSkillHandler : public Object {
public:
  /// Makes a handler of the skill's kind and applies it; it ends by itself with the enemy's life.
  static void Execute(Ref<DataEnemySpecialSkill> data, Handle<GoCharacterEnemy> enemy);
};

#pragma once
#include <vector>

#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "engine/core/Task.h"

/// A special skill that makes more enemies: of the row that it names, at its enemy's level, without drops.
class EnemyCloningSkill : public EnemySpecialSkillHandler {
protected:
  /// One life of a figure.
  struct Clone {
    Handle<GoCharacterEnemy> Figure;
    int32_t Life;
    bool IsAlive() const;
  };
  using Clones = std::vector<Clone>;

  /// False where the skill names no enemy; else its effect plays.
  bool BeginCloning();
  /// They come one after the other, stand on the ground wherever their enemy is, can't be touched for a second, and
  /// start together after the delay.
  Task<Clones> CloneAsync(std::vector<Vec3> positions, int32_t delayMs);
};

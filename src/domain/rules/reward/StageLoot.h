#pragma once
#include "domain/data/drop/DataDrop.h"

class DataCharacterEnemy;
class DataWorld;

/// What the enemies of a stage leave behind, besides coins and pick-ups. The field drops it, a sweep adds it up.
class StageLoot {
public:
  explicit StageLoot(const DataWorld& world) : _world(world) {}

  /// The chests of a boss or a reinforced enemy.
  List<Ref<UserTreasureEntity>> ChestsOf(const DataCharacterEnemy& enemy) const;
  /// One roll of the world's table for such a boss; nothing for other enemies.
  DataDrop::DropResult DropOf(const DataCharacterEnemy& enemy) const;
  /// Of all enemies that have to be beaten.
  List<Ref<DataRewardItem>> OfVictory() const;

private:
  List<Ref<UserTreasureEntity>> ChestsOfBoss(bool isLast) const;
  /// The rule places it between the world's least and most.
  int32_t ChestCount(const char* rule) const;

  const DataWorld& _world;
};

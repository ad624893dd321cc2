#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Vector.h"

class DataBattleFieldDrop;
class DataCharacterEnemy;
class DataWorld;

/// Decides what a killed enemy leaves on the field of the running battle: coins, a pick-up and treasures.
class EnemyLoot : public Object {
public:
  struct Kill {
    Ref<DataCharacterEnemy> Enemy;
    Vec3 Position;
    int32_t Coins;
    int32_t Number;  ///< Among the stage's kills, from 1.
  };

  EnemyLoot();
  ~EnemyLoot() override;

  /// Rolled when the enemy is placed.
  static int32_t CoinCount(const DataCharacterEnemy& enemy);
  /// Every stage but the idle one.
  static bool IsFoughtToTheEnd(const DataWorld& world);

  /// The limits and cooldowns of pick-ups begin anew.
  void BeginStage(const DataWorld& world);
  void Drop(const Kill& kill);

private:
  void DropPickUp(Vec3 position);
  void DropNoDieTreasure(const Kill& kill, const DataWorld& world);

  Ref<DataBattleFieldDrop> _battleFieldDrop;
  int32_t _noDieTreasureCount = 0;
};

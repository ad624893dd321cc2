#pragma once
#include "engine/core/Handle.h"
#include "engine/core/List.h"
#include "engine/core/Vector.h"

class BattleManager;
class DataBattleFieldDrop;
class DataCharacterEnemy;
class DataWorld;
struct UserTreasureEntity;

/// Puts on the field what a killed enemy leaves: coins, a pick-up and treasures.
class EnemyLoot : public Object {
public:
  struct Kill {
    Ref<DataCharacterEnemy> Enemy;
    Vec3 Position;
    int32_t Coins;
    int32_t Number;  ///< Among the stage's kills, from 1.
  };

  /// For the battle that runs.
  EnemyLoot();
  ~EnemyLoot() override;

  /// Rolled when the enemy is placed.
  int32_t CoinCount(const DataCharacterEnemy& enemy) const;

  /// The limits and cooldowns of pick-ups begin anew.
  void BeginStage(const DataWorld& world);
  void Drop(const Kill& kill);

private:
  using Treasures = List<Ref<UserTreasureEntity>>;

  bool PaysCoins() const;
  void DropPickUp(Vec3 position);
  Treasures TreasuresOf(const Kill& kill);
  /// What some stages give for every so many kills, by chance.
  Treasures FoundByTheWay(int32_t killNumber);
  void DropTreasures(Vec3 position, const Treasures& treasures);

  Handle<BattleManager> _battle;
  Ref<DataBattleFieldDrop> _battleFieldDrop;
  int32_t _noDieTreasureCount = 0;
};

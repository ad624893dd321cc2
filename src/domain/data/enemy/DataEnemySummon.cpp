/*
 * Builds the enemies that a summon row names, all at one level, and passes later level changes on
 * to them.
 */
#include "domain/data/enemy/DataEnemySummon.h"

#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/StageMasterExtension.h"
#include "master/stage/EnemySummonMaster.h"

DataEnemySummon::DataEnemySummon(const std::string& key, int32_t level) : _master(EnemySummonMaster::Get(key)) {
  if (!_master) return;
  for (auto* enemyKey : StageMasterExtension::MonsterColumns(*_master)) TryAddEnemy(*enemyKey, level);
}

std::string DataEnemySummon::SpawnEffectSelfStart() const { return _master ? _master->SpawnEffectSelfStart : ""; }

std::string DataEnemySummon::SpawnEffectSelf() const { return _master ? _master->SpawnEffectSelf : ""; }

std::string DataEnemySummon::SpawnEffectTarget() const { return _master ? _master->SpawnEffectTarget : ""; }

void DataEnemySummon::TryAddEnemy(const std::string& enemyKey, int32_t level) {
  // A key without an enemy leaves no gap here, and those added keep 0 as their `IndexForBattle`.
  if (auto enemy = StageMasterExtension::GetMonster(enemyKey, level)) _enemies.Add(enemy);
}

void DataEnemySummon::UpdateLevel(int32_t level) {
  // `SetLevel` would not do: it changes the number and leaves the stats behind.
  for (auto& enemy : _enemies) enemy->ApplyLevel(level);
}

/*
 * Turns the monster columns of a stage row into enemies of one level. Both `GetEnemyDatas` collect
 * the columns by pointer and share one helper, which asks `GetMonster` for each.
 */
#include "domain/data/enemy/StageMasterExtension.h"

#include "domain/data/enemy/DataCharacterEnemy.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleExtraWaveMaster.h"
#include "master/stage/StageBattleMaster.h"

namespace {
List<Ref<DataCharacterEnemy>> EnemiesOfColumns(const std::array<const std::string*, 10>& columns, int32_t level) {
  List<Ref<DataCharacterEnemy>> enemies;
  // Nulls are added too, so that the count keeps step with the columns: with column 2 empty, the
  // enemy of column 3 still gets index 3.
  for (auto* key : columns) enemies.Add(StageMasterExtension::GetMonster(*key, level, enemies.Count() + 1));
  return enemies;
}
}  // namespace

Ref<DataCharacterEnemy> StageMasterExtension::GetMonster(const std::string& monsterId, int32_t level, int32_t index) {
  auto row = monsterId.empty() ? nullptr : EnemyMaster::Get(monsterId);
  if (!row) return nullptr;
  auto enemy = New<DataCharacterEnemy>(row, level);
  enemy->SetIndexForBattle(index);
  return enemy;
}

// `row` must not be null.
List<Ref<DataCharacterEnemy>> StageMasterExtension::GetEnemyDatas(const Ref<StageBattleMaster>& row, int32_t level) {
  return EnemiesOfColumns(MonsterColumns(*row), level);
}

List<Ref<DataCharacterEnemy>> StageMasterExtension::GetEnemyDatas(const Ref<StageBattleExtraWaveMaster>& row,
                                                                  int32_t level) {
  return EnemiesOfColumns(MonsterColumns(*row), level);
}

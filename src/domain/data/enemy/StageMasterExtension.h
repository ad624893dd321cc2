#pragma once
#include <array>
#include <string>

#include "engine/core/List.h"

class DataCharacterEnemy;
struct StageBattleExtraWaveMaster;
struct StageBattleMaster;

/// Makes enemies of the monster columns of table rows.
struct StageMasterExtension {
  /// Null where the key is empty or names no enemy. `index` becomes its `IndexForBattle`.
  static Ref<DataCharacterEnemy> GetMonster(const std::string& monsterId, int32_t level, int32_t index = 0);
  /// Always ten places, null for a column that names no enemy. A column is not split at "/".
  static List<Ref<DataCharacterEnemy>> GetEnemyDatas(const Ref<StageBattleMaster>& row, int32_t level);
  static List<Ref<DataCharacterEnemy>> GetEnemyDatas(const Ref<StageBattleExtraWaveMaster>& row, int32_t level);

  template <class Row>
  static std::array<const std::string*, 10> MonsterColumns(const Row& row) {
    return {&row.Monster1, &row.Monster2, &row.Monster3, &row.Monster4, &row.Monster5,
            &row.Monster6, &row.Monster7, &row.Monster8, &row.Monster9, &row.Monster10};
  }
};

#pragma once
#include <string>

#include "engine/core/List.h"

class DataCharacterEnemy;
struct EnemySummonMaster;

/// Those whom an enemy calls in; they follow its level. An unknown key gives an empty set without effects.
class DataEnemySummon : public Object {
public:
  DataEnemySummon(const std::string& key, int32_t level);

  const Ref<EnemySummonMaster>& Master() const { return _master; }
  const List<Ref<DataCharacterEnemy>>& Enemies() const { return _enemies; }
  std::string SpawnEffectSelfStart() const;
  std::string SpawnEffectSelf() const;
  std::string SpawnEffectTarget() const;

  void TryAddEnemy(const std::string& enemyKey, int32_t level);
  void UpdateLevel(int32_t level);

private:
  Ref<EnemySummonMaster> _master;
  List<Ref<DataCharacterEnemy>> _enemies;
};

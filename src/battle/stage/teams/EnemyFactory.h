#pragma once
#include "base/scene/SimplePool.h"
#include "engine/core/List.h"

class BattlePrefabCache;
class DataCharacterEnemy;
class GoCharacterEnemy;

/// Hands out the figures of enemies, and keeps those of the dead for the next of their kind.
class EnemyFactory : public Object {
public:
  explicit EnemyFactory(Handle<BattlePrefabCache> prefabCache);

  /// Until one figure waits for each of these.
  Task<> PreLoadAsync(List<Ref<DataCharacterEnemy>> enemies);
  /// Inactive and not set up; empty, without a report, where there is no figure to be had.
  Task<Handle<GoCharacterEnemy>> GetAsync(Ref<DataCharacterEnemy> data);
  void Return(const Handle<GoCharacterEnemy>& enemy);
  /// Destroys the figures that wait.
  void Clear() { _pool->Clear(); }

private:
  Handle<BattlePrefabCache> _prefabCache;
  Ref<SimplePool> _pool;
};

/*
 * Lends enemy figures from a pool, using the same prefab template for preloading and renting, so
 * that a rented figure can be a preloaded one.
 */
#include "battle/stage/teams/EnemyFactory.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattlePrefabCache.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"

EnemyFactory::EnemyFactory(Handle<BattlePrefabCache> prefabCache)
    : _prefabCache(std::move(prefabCache)), _pool(New<SimplePool>("EnemyPool")) {}

Task<> EnemyFactory::PreLoadAsync(List<Ref<DataCharacterEnemy>> enemies) {
  constexpr int32_t figuresPerFrame = 10;
  Map<std::string, int32_t> counts;
  // Counted by path, so two kinds that share a prefab, with 2 and 3 enemies, preload 5 figures of
  // it.
  for (auto& enemy : enemies) ++counts.Ensure(DataCharacterExtension::GetPrefabPath(enemy));
  for (auto [path, count] : counts) {
    if (auto prefab = co_await _prefabCache->GetOrLoadAsync(path)) {
      co_await _pool->PreloadAsync(&prefab->Template(), count, figuresPerFrame);
    }
  }
}

Task<Handle<GoCharacterEnemy>> EnemyFactory::GetAsync(Ref<DataCharacterEnemy> data) {
  // A failed load ends as an empty handle, just like a missing prefab, so callers have to check
  // the result.
  try {
    auto prefab = co_await _prefabCache->GetOrLoadAsync(DataCharacterExtension::GetPrefabPath(data));
    if (!prefab) co_return nullptr;
    co_return _pool->Rent(&prefab->Template())->Ensure<GoCharacterEnemy>();
  } catch (const std::exception&) {
    co_return nullptr;
  }
}

void EnemyFactory::Return(const Handle<GoCharacterEnemy>& enemy) {
  if (!enemy) return;
  // It leaves the field before the pool may lend it out again.
  enemy->LeaveField();
  _pool->Return(&enemy->GetNode());
}

/*
 * Hands out initialised missiles and lists those on the field, where each missile remembers its
 * own place in the list. Get draws one from the factory and lists it; OnDestroyMissileEvent
 * strikes it off and gives it back to the factory. InitializeAsync has to finish before
 * PreloadAsync, which fills the box pool made there.
 */
#include "battle/missile/MissileManager.h"

#include <algorithm>

#include "base/App.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileEffects.h"
#include "battle/missile/MissileFactory.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "engine/scene/Prefab.h"
#include "framework/assets/IAssetLoader.h"
#include "master/attack/MissileScriptMaster.h"

MissileManager::MissileManager(Ref<BattlePrefabCache> prefabCache)
    : _factory(New<MissileFactory>(prefabCache)), _effects(New<MissileEffects>(prefabCache)) {}

// Defined here because the header only declares MissileFactory and MissileEffects, whose full
// types are known in this file.
MissileManager::~MissileManager() = default;

Task<> MissileManager::InitializeAsync() {
  auto box = co_await App::Loader()->LoadAsync<Prefab>("ForwardOnlyCheckBox");
  _forwardOnlyBoxPool = New<PoolTransform>(&box->Template());
}

Task<> MissileManager::PreloadAsync(List<Ref<DataMissileScript::DataEntity>> entries) {
  co_await _forwardOnlyBoxPool->PreloadAsync(1, 1);
  std::vector<MissileFactory::Stock> stocks;
  for (auto& entry : entries) {
    // Entries that share a prefab don't add up: the factory fills its shelf to the larger count,
    // so 3 and 5 make 5 objects.
    if (entry && entry->DataMissile)
      stocks.push_back({entry->DataMissile->Prefab(), entry->ScriptMaster->MissilePerShot});
  }
  co_await _factory->PreLoadAsync(std::move(stocks));
}

Task<Handle<GoMissileBase>> MissileManager::GetAsync(E_Team team, Ref<DataMissile> data,
                                                     Ref<DamageParameter> damageParameter,
                                                     std::optional<Vec3> targetPos, int32_t inheritCount) {
  if (!_factory->IsLoaded(*data)) co_await _factory->LoadAsync(data->Prefab());
  co_return Get(team, data, std::move(damageParameter), targetPos, inheritCount);
}

GoMissileBase* MissileManager::Get(E_Team team, const Ref<DataMissile>& data, Ref<DamageParameter> damageParameter,
                                   std::optional<Vec3> targetPos, int32_t inheritCount) {
  GoMissileBase* missile = _factory->Get(*data);
  if (!missile) return nullptr;
  missile->Initiailze(this, team, data, std::move(damageParameter), targetPos, inheritCount);
  missile->FieldIndex = int32_t(_fieldMissiles.size());
  _fieldMissiles.emplace_back(missile);
  return missile;
}

void MissileManager::OnDestroyMissileEvent(GoMissileBase& missile) {
  // The place is taken out first, so a second report of the same end returns at once and the
  // object isn't pooled twice.
  int32_t index = std::exchange(missile.FieldIndex, -1);
  if (index < 0) return;
  // The last missile fills the gap, which spares moving the others. With five listed, ending the
  // one at 1 brings the one from 4 to 1, and its FieldIndex has to follow. If the last one itself
  // ends, nothing has moved.
  std::swap(_fieldMissiles[index], _fieldMissiles.back());
  _fieldMissiles.pop_back();
  if (size_t(index) < _fieldMissiles.size() && _fieldMissiles[index]) _fieldMissiles[index]->FieldIndex = index;
  _factory->Return(missile);
}

void MissileManager::ClearFieldMissile() {
  // Works on a copy, since each end takes its missile out of the real list and reorders it.
  auto flying = _fieldMissiles;
  std::erase_if(flying, [](auto& missile) { return !missile; });
  // The list is shuffled by those swaps; sorting by flight id gives the ends a fixed order.
  std::ranges::sort(flying, {}, [](auto& missile) { return missile->FlightId(); });
  for (auto& missile : flying) {
    Guard([&] { missile->ForceDestroy(true); });
  }
  // Objects that went with their scene never came back.
  std::erase_if(_fieldMissiles, [](auto& missile) { return !missile; });
  // Erasing has shifted the rest, so every FieldIndex is written anew.
  for (int32_t index = 0; auto& missile : _fieldMissiles) missile->FieldIndex = index++;
}

const Ref<DataMissileScript>& MissileManager::Script(const std::string& id) {
  // The reference that is returned stays good when later ids are added, because an unordered_map
  // doesn't move its elements.
  auto& script = _scripts[id];
  if (!script) script = New<DataMissileScript>(id);
  return script;
}

const Bounds* MissileManager::WorldBounds() const {
  BattleManager* battle = BattleManager::Instance().get();
  if (!battle || !battle->Stage() || !battle->Stage()->BackgroundManager()) return nullptr;
  const Bounds& bounds = battle->Stage()->BackgroundManager()->WorldBoundForMissile();
  // Empty bounds count as none. The pointer is only lent: the bounds belong to the stage's
  // background.
  return bounds.IsEmpty() ? nullptr : &bounds;
}

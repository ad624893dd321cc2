/*
 * Shows effects by name and takes them back when their time is over. `_places` leads from a name
 * to its index in `_kinds`, where prefab and showing copies are kept. The first call for a name
 * loads the prefab and then calls `Show` again; later calls rent from the pool at once, and
 * `ReturnEnded` clears up each frame.
 */
#include "battle/missile/MissileEffects.h"

#include "base/scene/SimplePool.h"
#include "battle/root/BattleManager.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Time.h"

namespace {
constexpr size_t MostEffectsOfAKind = 32;
/// The part of its time for which an effect is sure to stay.
constexpr float EffectMoment = 0.35f;
}  // namespace

MissileEffects::MissileEffects(Ref<BattlePrefabCache> prefabCache) : _prefabCache(std::move(prefabCache)) {
  EveryFrame().Subscribe(this, [this] { ReturnEnded(); });
}

bool MissileEffects::Kind::IsFull() const {
  // An effect of 2 s gives way after 0.7 s. Until the oldest has reached that point, a full kind
  // takes no new one.
  return Showing.size() >= MostEffectsOfAKind && Time::Now() < Showing.front().GivesWayAt;
}

bool MissileEffects::HasRoomFor(const std::string& name) const {
  if (name.empty()) return false;
  auto place = _places.find(name);
  // A name not yet loaded counts as having room, because `Show` is what loads it.
  return place == _places.end() || !_kinds[place->second].IsFull();
}

void MissileEffects::Show(const std::string& name, Vec3 position, Vec3 direction, float seconds, float scale) {
  if (name.empty() || !BattleManager::IsExist()) return;
  auto place = _places.find(name);
  if (place == _places.end()) return LoadAndShowAsync(name, position, direction, seconds, scale).Forget();
  Kind& kind = _kinds[place->second];
  // A kind without a prefab stays in the list, so later calls end here instead of loading again.
  if (!kind.Made || kind.IsFull()) return;

  SimplePool& pool = *BattleManager::Instance()->EffectPool();
  // `IsFull` was false, so at this number the oldest has had its moment and can be replaced.
  if (kind.Showing.size() >= MostEffectsOfAKind) {
    pool.Return(kind.Showing.front().Effect);
    kind.Showing.erase(kind.Showing.begin());
  }
  Handle<Node> effect = pool.Rent(&kind.Made->Template());
  effect->SetLocalScale(scale);
  effect->SetRotation(kind.Made->Template().Rotation());
  effect->SetForward(direction);
  effect->SetPosition(position);
  // Switched on last, so that it doesn't appear at the place of its former use.
  effect->SetActive(true);
  kind.Showing.push_back({effect, Time::Now() + seconds * EffectMoment, Time::Now() + seconds});
}

Task<> MissileEffects::LoadAndShowAsync(std::string name, Vec3 position, Vec3 direction, float seconds, float scale) {
  auto prefab = co_await _prefabCache->GetOrLoadAsync("Effect/" + name);
  // Several calls may load the same name at once. The first to finish adds the kind, at the index
  // that `_kinds.size()` gave before the push; the others only show their effect.
  if (_places.try_emplace(name, _kinds.size()).second) _kinds.push_back({prefab, {}});
  Show(name, position, direction, seconds, scale);
}

void MissileEffects::ReturnEnded() {
  if (!BattleManager::IsExist()) return;
  const double now = Time::Now();
  for (Kind& kind : _kinds) {
    // The whole list is searched, since effects of one kind may have different lengths and a later
    // one may end first.
    std::erase_if(kind.Showing, [&](const Shown& shown) {
      if (now < shown.EndsAt) return false;
      BattleManager::Instance()->EffectPool()->Return(shown.Effect);
      return true;
    });
  }
}

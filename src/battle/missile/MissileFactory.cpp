/*
 * Stocks, lends and takes back missile objects, sorted by prefab onto shelves. Loading gives a
 * prefab its shelf, Get takes a waiting object from it or copies a new one and fits the flight
 * component that the row asks for, and Return hides the object and puts it back on the shelf whose
 * index the missile carries. Shelves are never removed, so an index stays good for as long as the
 * factory lives.
 */
#include "battle/missile/MissileFactory.h"

#include "battle/missile/GoMissileBase.h"
#include "battle/missile/flight/GoMissileDirect.h"
#include "battle/missile/flight/GoMissileLazer.h"
#include "battle/missile/flight/GoMissileLinear.h"
#include "battle/missile/flight/GoMissileParabola.h"
#include "domain/data/attack/DataMissile.h"
#include "engine/core/Waits.h"
#include "master/define/E_MissileLogicType.h"

namespace {
constexpr int32_t MissilesMadeAFrame = 10;

Handle<GoMissileBase> AddFlight(Node& node, E_MissileLogicType type) {
  switch (type) {
    case E_MissileLogicType::Linear: return node.Add<GoMissileLinear>();
    case E_MissileLogicType::Parabola: return node.Add<GoMissileParabola>();
    case E_MissileLogicType::DirectSelf:
    case E_MissileLogicType::DirectTarget: return node.Add<GoMissileDirect>();
    case E_MissileLogicType::Lazer: return node.Add<GoMissileLazer>();
  }
  return {};
}
}  // namespace

MissileFactory::MissileFactory(Ref<BattlePrefabCache> prefabCache)
    : _prefabCache(std::move(prefabCache)), _holder(Node::Create("MissilePool")) {}

bool MissileFactory::IsValidComponent(const GoMissileBase* missile, E_MissileLogicType type) {
  return missile && missile->FliesAs(type);
}

bool MissileFactory::IsLoaded(const DataMissile& data) const { return _places.contains(data.Prefab()); }

Task<> MissileFactory::LoadAsync(std::string prefab) {
  auto made = co_await _prefabCache->GetOrLoadAsync("Missile/" + prefab);
  // Two loads of one prefab may wait at the same time; only the first to come back adds a shelf. A
  // prefab that wasn't found gets one too, with an empty Made, so it isn't asked for again.
  if (_places.try_emplace(prefab, int32_t(_shelves.size())).second) _shelves.push_back({made, {}});
}

Task<> MissileFactory::PreLoadAsync(std::vector<Stock> stocks) {
  for (auto& [prefab, count] : stocks) {
    co_await LoadAsync(prefab);
    // This reference is held over the waits below. Other loads may add shelves meanwhile, which a
    // deque allows without moving its elements; a vector would not.
    Shelf& shelf = _shelves[_places.at(prefab)];
    // What waits already counts: with 4 on the shelf and a count of 6, two are made.
    for (int32_t made = 0; shelf.Made && int32_t(shelf.Waiting.size()) < count; ++made) {
      if (made > 0 && made % MissilesMadeAFrame == 0) co_await NextFrame();
      shelf.Waiting.push_back(Make(shelf));
    }
  }
}

MissileFactory::Idle MissileFactory::Make(const Shelf& shelf) const {
  Handle<Node> object = shelf.Made->CopyTo(*_holder);
  object->SetActive(false);
  return {object, object->Get<GoMissileBase>()};
}

GoMissileBase* MissileFactory::Get(const DataMissile& data) {
  auto place = _places.find(data.Prefab());
  if (place == _places.end() || !_holder) return nullptr;
  Shelf& shelf = _shelves[place->second];
  if (!shelf.Made) return nullptr;

  Idle idle;
  // Entries whose object has gone meanwhile are dropped on the way to the first live one.
  for (; !idle.Object && !shelf.Waiting.empty(); shelf.Waiting.pop_front()) idle = std::move(shelf.Waiting.front());
  if (!idle.Object) idle = Make(shelf);
  // The last flight may have needed another component, so the old one is replaced and the object
  // kept.
  if (!IsValidComponent(idle.Missile.get(), data.MissileType())) {
    if (idle.Missile) idle.Missile->Destroy();
    idle.Missile = AddFlight(*idle.Object, data.MissileType());
  }
  if (idle.Missile) idle.Missile->Shelf = place->second;
  return idle.Missile.get();
}

void MissileFactory::Return(GoMissileBase& missile) {
  // Taking the index out makes a second Return of the same flight do nothing.
  int32_t shelf = std::exchange(missile.Shelf, -1);
  if (shelf < 0 || missile.IsDestroyed() || !_holder) return;
  Node& object = missile.GetNode();
  object.SetActive(false);
  if (object.Parent() != _holder) object.SetParent(_holder.get(), false);
  _shelves[shelf].Waiting.push_back({&object, &missile});
}

void MissileFactory::Clear() {
  for (Shelf& shelf : _shelves) {
    for (Idle& idle : std::exchange(shelf.Waiting, {})) {
      if (idle.Object) idle.Object->Destroy();
    }
  }
}

int32_t MissileFactory::Waiting(const std::string& prefab) const {
  auto place = _places.find(prefab);
  return place == _places.end() ? 0 : int32_t(_shelves[place->second].Waiting.size());
}

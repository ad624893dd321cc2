#pragma once
#include <deque>
#include <unordered_map>

#include "battle/root/BattlePrefabCache.h"
#include "engine/scene/Prefab.h"

enum class E_MissileLogicType : int32_t;
class DataMissile;
class GoMissileBase;

/// Keeps the missiles' objects, by prefab, below one holder in the battle's scene. Rows that fly in different ways may
/// share a prefab: an object gets the component that its present row needs.
class MissileFactory : public Object {
public:
  struct Stock {
    std::string Prefab;  ///< Below "Missile/".
    int32_t Count;
  };

  explicit MissileFactory(Ref<BattlePrefabCache> prefabCache);

  /// Until so many of each wait; a few are made each frame.
  Task<> PreLoadAsync(std::vector<Stock> stocks);
  /// Whether its prefab has been asked for; there may be none.
  bool IsLoaded(const DataMissile& data) const;
  Task<> LoadAsync(std::string prefab);
  /// Hidden. Null where the prefab isn't there.
  GoMissileBase* Get(const DataMissile& data);
  void Return(GoMissileBase& missile);
  /// Destroys those that wait.
  void Clear();
  int32_t Waiting(const std::string& prefab) const;

  static bool IsValidComponent(const GoMissileBase* missile, E_MissileLogicType type);

private:
  struct Idle {
    Handle<Node> Object;
    Handle<GoMissileBase> Missile;
  };
  struct Shelf {
    Ref<Prefab> Made;
    std::deque<Idle> Waiting;
  };

  Idle Make(const Shelf& shelf) const;

  Ref<BattlePrefabCache> _prefabCache;
  Handle<Node> _holder;
  std::unordered_map<std::string, int32_t> _places;
  std::deque<Shelf> _shelves;
};

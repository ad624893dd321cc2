#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "battle/root/BattlePrefabCache.h"
#include "engine/scene/Prefab.h"

/// Shows the short effects of all missiles, from the battle's effect pool. A crowd strikes far more often than the eye
/// can tell, so only so many of one kind show at once: a new one takes the place of one that has had its moment, or is
/// left out.
class MissileEffects : public Object {
public:
  explicit MissileEffects(Ref<BattlePrefabCache> prefabCache);

  /// "Effect/NAME" for these seconds of game time; nothing for an empty name. Without a direction it stands as it was
  /// made.
  void Show(const std::string& name, Vec3 position, Vec3 direction, float seconds, float scale = 1);
  /// False where a call of `Show` would be in vain.
  bool HasRoomFor(const std::string& name) const;

private:
  struct Shown {
    Handle<Node> Effect;
    double GivesWayAt, EndsAt;
  };
  struct Kind {
    Ref<Prefab> Made;
    std::vector<Shown> Showing;  // the oldest first
    bool IsFull() const;
  };

  Task<> LoadAndShowAsync(std::string name, Vec3 position, Vec3 direction, float seconds, float scale);
  void ReturnEnded();

  Ref<BattlePrefabCache> _prefabCache;
  std::unordered_map<std::string, size_t> _places;
  std::vector<Kind> _kinds;
};

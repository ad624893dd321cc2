#pragma once
#include <map>

#include "engine/scene/NodePool.h"

/// Copies of prefabs that come and go all the time: monsters, missiles, effects. They are kept and used again.
class Props : public Component {
public:
  /// By the prefab's path below "Prefab/". The copy stands at this place, still inactive.
  static Handle<Node> Rent(const std::string& prefab, Vec3 position);
  static void Return(Handle<Node> copy);
  /// An effect that goes by itself.
  static void Show(const std::string& effect, Vec3 position, float seconds = 1.5f);

protected:
  void Awake() override;

private:
  std::map<std::string, Ref<NodePool>> _pools;  // by the prefab's path, which their copies bear as name
};

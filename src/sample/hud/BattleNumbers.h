#pragma once
#include <map>

#include "engine/scene/NodePool.h"
#include "sample/battle/Fighter.h"

/// Tells in numbers what blows and healing do: copies of one text for each kind. Blows that follow each other closely
/// show as one.
class BattleNumbers : public Component {
  Handle<Node> _damage, _critical, _healing;
  float _pause = 0.3f;  // seconds between two numbers over one monster
  FIELDS(_damage, _critical, _healing, _pause)

protected:
  void Start() override;

private:
  /// Of one monster.
  struct Tally {
    int32_t Damage = 0;       // that hasn't been shown yet
    bool IsCritical = false;  // a part of it
    double Again = 0;         // when the next number may show
  };
  void Watch(Handle<Fighter> fighter);
  void Count(const Blow& blow, const Fighter& monster, Tally& tally);
  void Show(const Handle<Node>& kind, const char* format, int32_t number, Vec3 place);

  std::map<const Node*, Ref<NodePool>> _pools;  // by what they copy
};

#pragma once
#include <map>

#include "engine/scene/NodePool.h"
#include "sample/battle/Fighter.h"

/// Tells in numbers what blows and healing do: copies of one text for each kind.
class BattleNumbers : public Component {
  Handle<Node> _damage, _critical, _healing;
  FIELDS(_damage, _critical, _healing)

protected:
  void Start() override;

private:
  void Watch(Handle<Fighter> fighter);
  void Show(const Handle<Node>& kind, const char* format, int32_t number, Vec3 place);

  std::map<const Node*, Ref<NodePool>> _pools;  // by what they copy
};

/*
 * Lends out copies of prefabs from one pool per path. A pool is made at the first request, and
 * Show gives its copy back by a timer.
 */
#include "sample/battle/Props.h"

#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"

namespace {
Handle<Props> current;
}

void Props::Awake() { current = this; }

Handle<Node> Props::Rent(const std::string& prefab, Vec3 position) {
  auto& pool = current->_pools[prefab];
  if (!pool) pool = New<NodePool>(&Prefab::Load("Prefab/" + prefab)->Template(), &current->GetNode());
  Handle<Node> copy = pool->Rent();
  // Return finds the pool by this name, so whoever rents a copy must not rename it.
  copy->SetName(prefab);
  copy->SetPosition(position);
  return copy;
}

void Props::Return(Handle<Node> copy) {
  if (copy && current) current->_pools.at(copy->Name())->Return(copy);
}

void Props::Show(const std::string& effect, Vec3 position, float seconds) {
  Handle<Node> copy = Rent(effect, position);
  copy->SetActive(true);
  Timer(seconds).Subscribe(copy.get(), [copy] { Return(copy); });
}

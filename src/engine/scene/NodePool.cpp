/*
 * Queues inactive copies of one template: Rent takes from the front and falls back on Make, Return
 * appends at the back. The queue holds handles, so a waiting copy may be destroyed from outside;
 * Rent and Clear skip such copies, and Shrink drops them before it counts.
 */
#include "engine/scene/NodePool.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Waits.h"
#include "engine/scene/Scenes.h"

NodePool::NodePool(Handle<Node> original, Handle<Node> parent) : _original(original), _parent(parent) {
  if (original && !original->GetScene()) _kept = Ref(original.get());
}

Handle<Node> NodePool::Make() {
  Handle<Node> copy = _original->CopyTo(_parent ? *_parent : Scenes::Active()->Top());
  copy->SetActive(false);
  return copy;
}

Handle<Node> NodePool::Rent() {
  while (!_waiting.empty()) {
    Handle<Node> copy = _waiting.front();
    _waiting.pop_front();
    if (copy) return copy;
  }
  return Make();
}

void NodePool::Return(Handle<Node> copy) {
  const auto isCopy = [&](const Handle<Node>& other) { return std::equal_to<Handle<Node>>()(other, copy); };
  if (copy.IsDestroyed() || std::ranges::any_of(_waiting, isCopy)) return;
  copy->SetActive(false);
  if (!copy) return;  // a hook may have destroyed it
  if (_parent) copy->SetParent(_parent.get(), false);
  _waiting.push_back(copy);
}

Task<> NodePool::PreloadAsync(int32_t count, int32_t perFrame) {
  for (int32_t i = 0; i < count; ++i) {
    if (i > 0 && i % std::max(1, perFrame) == 0) co_await NextFrame();
    _waiting.push_back(Make());
  }
}

void NodePool::Shrink(float keep) {
  std::erase_if(_waiting, [](auto& copy) { return !copy; });
  // Seven waiting with keep 0.5 give floor(3.5) = 3, so the four oldest go. With none waiting the
  // rest is 1 and the loop doesn't run.
  size_t rest = size_t(std::max(1.0f, std::floor(keep * float(_waiting.size()))));
  while (_waiting.size() > rest) {
    _waiting.front()->Destroy();
    _waiting.pop_front();
  }
}

void NodePool::Clear() {
  // The queue is emptied before the first Destroy, so code that runs meanwhile can change it
  // without upsetting this loop.
  for (auto& copy : std::exchange(_waiting, {})) {
    if (copy) copy->Destroy();
  }
}

/*
 * Keeps one pool per template, made when the template is first named. A copy finds its way back by
 * its own id: each pool is asked whether it once rented it. One holder node is the parent that
 * copies start from, and its component runs the delayed returns.
 */
#include "base/scene/SimplePool.h"

#include "engine/core/Waits.h"

namespace {
Routine ReturnLater(Handle<SimplePool> pool, Handle<Node> instance, float seconds) {
  co_await Delay(seconds);
  // The pool may have gone during the wait; whether the copy still stands is checked by `Return`.
  if (pool) pool->Return(instance);
}
}  // namespace

SimplePool::SimplePool(std::string name)
    : _mono(Node::Create(name.empty() ? "SimplePoolMono" : std::move(name))->Add<PlainBehaviour>()) {}

Task<> SimplePool::PreloadAsync(Handle<Node> original, int32_t count, int32_t createCountPerFrame) {
  return PoolOf(original).PreloadAsync(count, createCountPerFrame);
}

Handle<Node> SimplePool::Rent(const Handle<Node>& original) {
  if (!original) return {};
  Handle<Node> instance = PoolOf(original).Rent();
  // A copy that was left below another parent at its return comes back below the holder here.
  if (Node& holder = _mono->GetNode(); instance->Parent() != &holder) instance->SetParent(&holder, false);
  // In its last life it may have stood below somebody large, or been aimed.
  instance->SetLocalScale(original->LocalScale());
  instance->SetLocalRotation(original->LocalRotation());
  return instance;
}

void SimplePool::Return(const Handle<Node>& instance) {
  if (!instance) return;
  for (auto& [_, pool] : _dictionaryTemplates) {
    if (!pool->IsMyPool(*instance)) continue;
    pool->Return(instance);
    if (_returnToParent && _mono && instance && instance->Parent() != &_mono->GetNode()) {
      instance->SetParent(&_mono->GetNode(), false);
    }
    return;
  }
}

void SimplePool::ReturnDelay(const Handle<Node>& instance, float time) {
  if (instance && _mono) _mono->StartRoutine(ReturnLater(this, instance, time));
}

void SimplePool::Clear() {
  // Delayed returns that are still waiting are dropped, since their copies will belong to no pool
  // after this.
  if (_mono) _mono->StopRoutines();
  for (auto& [_, pool] : _dictionaryTemplates) pool->Clear();
  _dictionaryTemplates.Clear();
}

PoolTransform& SimplePool::PoolOf(const Handle<Node>& original) {
  auto& pool = _dictionaryTemplates.Ensure(original->InstanceId());
  // A new template finds an empty entry, which is filled once and kept until `Clear`.
  if (!pool) {
    pool = New<PoolTransform>(original);
    if (_shrinkCheckInterval) pool->StartShrinkTimer(*_shrinkCheckInterval);
  }
  return *pool;
}

#pragma once
#include "engine/scene/Component.h"

/// Components that are visited one after the other lie anywhere in memory, and so do their nodes. Called at each visit,
/// this asks for the next ones, so that they are at hand when their turn comes. `Bytes` is how much of each a visit
/// reads.
template <size_t Bytes = 256, class Components>
void FetchNext(const Components& components, size_t visited) {
  const auto fetch = [](const void* object, size_t bytes) {
    constexpr size_t line = 64;
    for (size_t at = 0; at < bytes; at += line) __builtin_prefetch(static_cast<const char*>(object) + at);
  };
  if (visited + 8 < components.size()) fetch(&*components[visited + 8], Bytes);
  if (visited + 4 >= components.size()) return;
  const Component& next = *components[visited + 4];
  if (next.IsActive()) fetch(&next.GetNode(), sizeof(Node));
}

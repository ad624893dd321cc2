#pragma once
#include "engine/scene/Component.h"

/// Components that are visited one after the other lie anywhere in memory, and so do their nodes. Called at each visit,
/// this asks for the next ones, so that they are at hand when their turn comes. `Bytes` is how much of each a visit
/// reads.
template <size_t Bytes = 256, class Components>
void FetchNext(const Components& components, size_t visited) {
  constexpr size_t line = 64;
  const auto fetch = [](const char* start, size_t bytes) {
    for (size_t at = 0; at < bytes; at += line) __builtin_prefetch(start + at);
  };
  if (visited + 8 < components.size()) fetch(reinterpret_cast<const char*>(&*components[visited + 8]), Bytes);
  if (visited + 4 >= components.size()) return;
  const Component& next = *components[visited + 4];
  // Its node ends with what a move needs.
  if (next.IsActive()) fetch(reinterpret_cast<const char*>(&next.GetNode() + 1) - 2 * line, 2 * line);
}

#include "engine/trees/TreeRandom.h"

#include "engine/core/Random.h"

void TreeRandom::Begin() {
  float total = 0;
  for (auto& child : Children()) total += child->Weight;
  float draw = Random::Shared().Range(0.0f, total);
  _drawn = nullptr;
  for (auto& child : Children()) {
    if (child->Weight <= 0) continue;
    _drawn = child;
    draw -= child->Weight;
    if (draw <= 0) break;
  }
}

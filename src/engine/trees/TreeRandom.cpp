/*
 * Draws a child by what each is still due, a balance that outlives the single run.
 */
#include "engine/trees/TreeRandom.h"

#include <algorithm>

#include "engine/core/Random.h"

void TreeRandom::Begin() {
  _dues.resize(Children().size());
  float weights = 0, dues = 0;
  for (size_t i = 0; i < _dues.size(); ++i) {
    weights += Children()[i]->Weight;
    dues += std::max(_dues[i] += Children()[i]->Weight, 0.0f);
  }
  float draw = Random::Shared().Range(0.0f, dues);
  _drawn = nullptr;
  float* due = nullptr;
  for (size_t i = 0; i < _dues.size() && (!due || draw > 0); ++i) {
    if (_dues[i] <= 0) continue;
    due = &_dues[i];
    _drawn = Children()[i];
    draw -= *due;
  }
  // With two weights of 1, the drawn one drops to -1, then stands at 0 against 2 and is passed
  // over.
  if (due) *due -= weights;
}

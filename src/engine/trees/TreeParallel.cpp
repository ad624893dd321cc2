/*
 * Steps the children that have not ended yet, in order, and keeps in `_ended` which are done until
 * Begin clears it.
 */
#include "engine/trees/TreeParallel.h"

TreeStatus TreeParallel::Tick() {
  bool allEnded = true;
  for (size_t i = 0; i < Children().size(); ++i) {
    if (_ended[i]) continue;
    TreeStatus status = Children()[i]->Execute();
    // Resting returns at once, so the children after this one get no step in this tick.
    if (status == TreeStatus::Resting) return status;
    _ended[i] = status != TreeStatus::Running;
    allEnded &= _ended[i];

    bool ends = (status == TreeStatus::Failure && EndsBy != ParallelEnd::FirstSuccess) ||
                (status == TreeStatus::Success && EndsBy != ParallelEnd::FirstFailure);
    if (!ends) continue;
    for (auto& other : Children()) other->Reset();
    return status;
  }
  if (!allEnded) return TreeStatus::Running;
  return EndsBy == ParallelEnd::FirstSuccess ? TreeStatus::Failure : TreeStatus::Success;
}

/*
 * Passes over agreeing children within one tick and resumes at `_current`, unless dynamic.
 */
#include "engine/trees/TreeSeries.h"

TreeStatus TreeSeries::Tick() {
  for (size_t i = Dynamic ? 0 : _current; i < Children().size(); ++i) {
    TreeStatus status = Children()[i]->Execute();
    if (status == _expected || status == TreeStatus::Optional) continue;
    // An earlier child has taken over from the running one.
    if (i < _current) Children()[_current]->Reset();
    _current = i;
    return status;
  }
  return _expected;
}

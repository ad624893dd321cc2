/*
 * Counts a child's Success and Optional alike, and answers Running for them until the count
 * reaches `Times`.
 */
#include "engine/trees/TreeRepeat.h"

TreeStatus TreeRepeat::Tick() {
  if (!Child()) return TreeStatus::Optional;
  TreeStatus status = Child()->Execute();
  if (status != TreeStatus::Success && status != TreeStatus::Optional) return status;
  return ++_count == Times ? TreeStatus::Success : TreeStatus::Running;
}

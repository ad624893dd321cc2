#pragma once
#include "engine/trees/TreeNode.h"

/// What ends a parallel node before all its children have ended.
ENUM(ParallelEnd, FirstFailure, FirstSuccess, FirstEnd)

/// Runs its children side by side. It ends with the first result that `EndsBy` names and stops the others, or, where
/// none comes, with its opposite when all have ended.
class TreeParallel : public TreeNode {
public:
  ParallelEnd EndsBy = ParallelEnd::FirstFailure;
  FIELDS(EndsBy)

private:
  size_t Room() const override { return SIZE_MAX; }
  void Begin() override { _ended.assign(Children().size(), false); }
  TreeStatus Tick() override;

  std::vector<bool> _ended;
};

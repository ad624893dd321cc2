#pragma once
#include "engine/trees/TreeNode.h"

/// Changes what its one child does or answers. Derived classes override `Tick`: they run the child by `Execute` and may
/// stop it by `Reset`.
class TreeDecorator : public TreeNode {
protected:
  /// Null where the tree gives it none.
  TreeNode* Child() const { return Children().empty() ? nullptr : Children()[0].get(); }

  size_t Room() const final { return 1; }
};

#pragma once
#include "engine/trees/TreeNode.h"

/// Draws one of its children, by their weights, and answers as that one does.
class TreeRandom : public TreeNode {
private:
  size_t Room() const override { return SIZE_MAX; }
  void Begin() override;
  TreeStatus Tick() override { return _drawn ? _drawn->Execute() : TreeStatus::Failure; }

  Ref<TreeNode> _drawn;
};

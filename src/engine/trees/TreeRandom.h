#pragma once
#include "engine/trees/TreeNode.h"

/// Draws one of its children and answers as that one does. Each comes as often as its weight says, also within a few
/// draws: of equal ones none comes again before all the others have.
class TreeRandom : public TreeNode {
private:
  size_t Room() const override { return SIZE_MAX; }
  void Begin() override;
  TreeStatus Tick() override { return _drawn ? _drawn->Execute() : TreeStatus::Failure; }

  Ref<TreeNode> _drawn;
  std::vector<float> _dues;  // by how much each child has come too seldom
};

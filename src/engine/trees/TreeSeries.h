#pragma once
#include "engine/trees/TreeNode.h"

/// Runs its children one after the other for as long as they end as it expects; the first other result is its own.
///
/// A dynamic one looks at the children before the running one again in each frame, and stops that when their answer has
/// changed: "while the target is near, attack".
class TreeSeries : public TreeNode {
public:
  bool Dynamic = false;
  FIELDS(Dynamic)

protected:
  explicit TreeSeries(TreeStatus expected) : _expected(expected) {}

private:
  size_t Room() const override { return SIZE_MAX; }
  void Begin() override { _current = 0; }
  TreeStatus Tick() override;

  const TreeStatus _expected;
  size_t _current = 0;
};

/// Fails with its first child that does.
struct TreeSequence : TreeSeries {
  TreeSequence() : TreeSeries(TreeStatus::Success) {}
};

/// Succeeds with its first child that does.
struct TreeSelector : TreeSeries {
  TreeSelector() : TreeSeries(TreeStatus::Failure) {}
};

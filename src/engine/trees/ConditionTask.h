#pragma once
#include <string>

#include "engine/trees/TreeNode.h"

/// A question about the character or the battle: the node succeeds where the answer is yes.
class ConditionTask : public TreeNode {
public:
  bool Inverted = false;  ///< Succeeds where the answer is no.
  FIELDS(Inverted)

protected:
  /// Once, before the first check; a text that it returns is an error, with which the node fails.
  virtual std::string OnInit() { return ""; }
  virtual bool OnCheck() = 0;

private:
  TreeStatus Tick() final;
  bool _initialized = false;
};

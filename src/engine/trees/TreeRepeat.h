#pragma once
#include "engine/trees/TreeDecorator.h"

/// Runs its child again and again, at most once a frame, until it fails or has run `Times` times; 0 sets no limit.
class TreeRepeat : public TreeDecorator {
public:
  int32_t Times = 0;
  FIELDS(Times)

private:
  void Begin() override { _count = 0; }
  TreeStatus Tick() override;

  int32_t _count = 0;
};

#pragma once
#include "engine/trees/ConditionTask.h"

/// Whether a friend has lost more than this share of its health.
class IsSomeoneHurt : public ConditionTask {
  float _share = 0.4f;
  FIELDS(_share)

private:
  bool OnCheck() override;
};

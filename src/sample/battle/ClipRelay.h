#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"

/// Clips call the node that they move. This hands the call on to the fighter around it, whose components are to act.
class ClipRelay : public Component, public AnimationReceiver {
public:
  bool CallByName(const AnimationEvent& event) override;
};

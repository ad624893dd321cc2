#include "framework/network/ConnectingView.h"

#include "engine/scene/NodeTweens.h"
#include "framework/network/ConnectingCounter.h"

void ConnectingView::Awake() {
  ConnectingCounter::Count().Subscribe(this, [this](int32_t count) { GetNode().SetActive(count > 0); });
}

void ConnectingView::OnEnable() { RotateBy(_wheel, {0, 0, -360}, 1.2f).Ease(Easing::Linear).On(Clock::Real).Loop(-1); }

/*
 * Shows its node while requests run, and turns the wheel meanwhile.
 */
#include "framework/network/ConnectingView.h"

#include "engine/scene/NodeTweens.h"
#include "framework/network/Request.h"

void ConnectingView::Awake() {
  Request::IsConnecting().Subscribe(this, [this](bool isConnecting) { GetNode().SetActive(isConnecting); });
}

// `OnDisable` kills this tween, so turns don't pile up.
void ConnectingView::OnEnable() { RotateBy(_wheel, {0, 0, -360}, 1.2f).Ease(Easing::Linear).On(Clock::Real).Loop(-1); }

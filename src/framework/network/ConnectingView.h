#pragma once
#include "engine/core/Tween.h"
#include "engine/scene/Component.h"

/// Shows as long as a request is under way.
class ConnectingView : public Component {
public:
  FIELDS(_wheel)

protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override { Tween::KillAll(_wheel.get()); }

private:
  Handle<Node> _wheel;  // turns
};

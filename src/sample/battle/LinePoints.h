#pragma once
#include "engine/render/components/LineRenderer.h"

/// Gives the line on its node fixed points, and lets its picture run along them.
class LinePoints : public Component {
  std::vector<Vec3> _points;
  float _flow = 0;  // pictures a second
  FIELDS(_points, _flow)

protected:
  void Awake() override { Get<LineRenderer>()->SetPoints(_points); }
  void Update() override { Get<LineRenderer>()->TextureOffset += _flow * Time::Delta(); }
};

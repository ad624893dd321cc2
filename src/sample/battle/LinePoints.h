#pragma once
#include "engine/render/components/LineRenderer.h"

/// Gives the line on its node fixed points, counted from there, and lets its picture run along them.
class LinePoints : public Component {
  std::vector<Vec3> _points;
  float _flow = 0;     // pictures a second
  float _seconds = 0;  // after which the line is gone; 0 for never
  FIELDS(_points, _flow, _seconds)

protected:
  void OnEnable() override;
  void Update() override;

private:
  float _age = 0;
};

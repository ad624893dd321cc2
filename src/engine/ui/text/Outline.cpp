#include "engine/ui/text/Outline.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace {
constexpr float tolerance = 0.1f;

/// How many pieces a curve needs, from the size of its second differences.
int Pieces(float bend) { return std::clamp(int(std::ceil(std::sqrt(bend / (8 * tolerance)))), 1, 32); }
}  // namespace

void Outline::MoveTo(Vec2 point) {
  Close();
  _start = _point = point;
}

void Outline::LineTo(Vec2 point) {
  if (point == _point) return;
  _lines.push_back({_point, point});
  _point = point;
}

void Outline::CurveTo(Vec2 control, Vec2 point) {
  Vec2 from = _point;
  int pieces = Pieces(2 * glm::length(from - 2.0f * control + point));
  for (int i = 1; i < pieces; ++i) {
    float t = float(i) / float(pieces), s = 1 - t;
    LineTo(s * s * from + 2 * s * t * control + t * t * point);
  }
  LineTo(point);
}

void Outline::CurveTo(Vec2 control1, Vec2 control2, Vec2 point) {
  Vec2 from = _point;
  float bend = std::max(glm::length(from - 2.0f * control1 + control2), glm::length(control1 - 2.0f * control2 + point));
  int pieces = Pieces(6 * bend);
  for (int i = 1; i < pieces; ++i) {
    float t = float(i) / float(pieces), s = 1 - t;
    LineTo(s * s * s * from + 3 * s * s * t * control1 + 3 * s * t * t * control2 + t * t * t * point);
  }
  LineTo(point);
}

void Outline::Close() { LineTo(_start); }

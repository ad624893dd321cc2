/*
 * Builds a matrix from position, angle and scale, and finds upright bounds.
 */
#include "engine/ui/paint/Matrix2D.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

Matrix2D Matrix2D::Make(Vec2 position, float degrees, Vec2 scale) {
  if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, position};
  float c = std::cos(glm::radians(degrees)), s = std::sin(glm::radians(degrees));
  return {Vec2(c, s) * scale.x, Vec2(-s, c) * scale.y, position};
}

Rect Matrix2D::Around(Rect rect) const {
  Vec2 center = Point(rect.Center());
  // Absolute axes add up to the widest reach: turned by 90 degrees, 4 by 2 becomes 2 by 4.
  Vec2 half = (glm::abs(X) * std::abs(rect.Size.x) + glm::abs(Y) * std::abs(rect.Size.y)) * 0.5f;
  return {center - half, half * 2.0f};
}

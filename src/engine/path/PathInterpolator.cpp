/*
 * Turns a distance along a line of points into a position and a direction. SetPath sums up the
 * lengths and starts anew; SetDistance keeps the distance and its segment in step, and Position
 * and Tangent read from these without a search of their own.
 */
#include "engine/path/PathInterpolator.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

void PathInterpolator::SetPath(std::span<const Vec3> points) {
  _points.clear();
  _distances.clear();
  for (Vec3 point : points) {
    float step = _points.empty() ? 0 : ::Distance(_points.back(), point);
    // MoveToClosest divides by the squared length of a segment, so none may be zero.
    if (!_points.empty() && step == 0) continue;
    _distances.push_back(_points.empty() ? 0 : _distances.back() + step);
    _points.push_back(point);
  }
  _distance = 0;
  _segment = 0;
}

void PathInterpolator::SetDistance(float distance) {
  if (_points.empty()) return;
  // The segment moves on from where it was, so small moves take few steps. With distances 0, 2 and
  // 5, a distance of 2 is in segment 1, and so is 5, as no segment begins at the last point.
  _distance = std::clamp(distance, 0.0f, _distances.back());
  while (_segment > 0 && _distance < _distances[_segment]) --_segment;
  while (_segment + 2 < _points.size() && _distance >= _distances[_segment + 1]) ++_segment;
}

void PathInterpolator::MoveToClosest(Vec3 position) {
  float closest = std::numeric_limits<float>::max(), distance = 0;
  for (size_t i = 0; i + 1 < _points.size(); ++i) {
    Vec3 way = _points[i + 1] - _points[i];
    float part = std::clamp(glm::dot(position - _points[i], way) / glm::dot(way, way), 0.0f, 1.0f);
    float away = ::Distance(_points[i] + way * part, position);
    if (away >= closest) continue;
    closest = away;
    distance = Lerp(_distances[i], _distances[i + 1], part);
  }
  SetDistance(distance);
}

float PathInterpolator::Remaining() const { return _points.empty() ? 0 : _distances.back() - _distance; }

Vec3 PathInterpolator::Position() const {
  if (_points.size() < 2) return _points.empty() ? Vec3(0) : _points[0];
  return Lerp(_points[_segment], _points[_segment + 1],
              InverseLerp(_distances[_segment], _distances[_segment + 1], _distance));
}

Vec3 PathInterpolator::Tangent() const {
  return _points.size() < 2 ? Vec3(0) : Normalize(_points[_segment + 1] - _points[_segment]);
}

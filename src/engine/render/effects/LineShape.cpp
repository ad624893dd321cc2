/*
 * Turns a row of points into a textured band, and keeps the points of a trail. DrawLine measures
 * the whole length first, then gives each point it keeps a pair of vertices, whose width, colour
 * and texture place follow from the share of the length behind it. TrailPoints hands out its
 * points newest first, so a trail drawn from them has its StartWidth at the newest end.
 */
#include "engine/render/effects/LineShape.h"

#include <glm/geometric.hpp>

namespace {

/// One colour throughout, or a single even way from one to another.
bool IsEven(const LifeColors& colors) {
  const auto& keys = colors.Keys;
  // Between two pairs the colour can only blend evenly, so points may be left out just where the
  // ramp has no key inside the line.
  return keys.size() < 2 || (keys.size() == 2 && keys[0].Time <= 0 && keys[1].Time >= 1);
}

bool IsStraight(Vec3 from, Vec3 point, Vec3 to) {
  // This allows a bend of about a quarter of a degree.
  return glm::dot(Normalize(point - from), Normalize(to - point)) > 0.99999f;
}

}  // namespace

void DrawLine(std::span<const Vec3> points, const LineStyle& style, const Texture* picture, int layer, DrawList& list) {
  if (points.size() < 2) return;
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
  // The shares below divide by the length.
  if (length < 1e-5f) return;

  RibbonItem& item = list.BeginRibbon(picture, style.Adds ? Blend::Add : Blend::Alpha, layer);
  item.Center = points[points.size() / 2];
  const bool fadesEvenly = IsEven(style.Colors);
  float done = 0;
  size_t drawn = 0;  // the last point that was
  for (size_t i = 0; i < points.size(); ++i) {
    if (i > 0) done += Distance(points[i - 1], points[i]);
    // Where a line goes straight on, a point adds nothing but triangles.
    const bool isInside = i > 0 && i + 1 < points.size();
    // Measures from the last drawn point, not the last one passed, so that many tiny bends add up
    // until one is drawn. The length in `done` has already grown, so later shares stay right.
    if (fadesEvenly && isInside && IsStraight(points[drawn], points[i], points[i + 1])) continue;
    drawn = i;
    // A point inside takes the direction from its neighbour before to the one after, an end from
    // its only neighbour.
    const Vec3 along = Normalize(points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0]);
    const float share = done / length, half = Lerp(style.StartWidth, style.EndWidth, share) / 2;
    const uint32_t color = PackColor(style.Colors.At(share));
    const float u = share * style.TextureScale + style.TextureOffset;

    RibbonVertex pair[2];
    for (int side = 0; side < 2; ++side) {
      const float out = side ? half : -half;
      pair[side] = {.Position = points[i], .Uv = {u, side}, .Color = color};
      if (style.LiesFlat) {
        // The direction turned by a quarter over the ground gives the sides, and the small lift
        // keeps the band just above its points.
        pair[side].Position += Normalize(Vec3(along.z, 0, -along.x)) * out + Up * 0.02f;
      } else {
        pair[side].Offset = {out, 0};
        pair[side].Along = along;
      }
    }
    list.AddPair(pair[0], pair[1], i == 0);
  }
}

void TrailPoints::Add(Vec3 point, double now, float lifetime, float minDistance) {
  while (!_points.empty() && _points.back().Time < now - lifetime) _points.pop_back();
  // The first point follows the object, and stays behind once it is far enough from the second.
  if (_points.size() > 1 && Distance(_points[0].Position, _points[1].Position) < minDistance) _points.pop_front();
  // With a distance of 1 and points at 0, 0.4, 0.8, 1.2 and 1.6, the trail keeps 1.6, 1.2 and 0.
  // As the newest is in front, the oldest expire from the back, provided that `now` never falls.
  _points.push_front({point, now});
}

std::vector<Vec3> TrailPoints::Points() const {
  std::vector<Vec3> points;
  points.reserve(_points.size());
  for (const Point& point : _points) points.push_back(point.Position);
  return points;
}

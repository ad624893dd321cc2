#pragma once
#include <deque>
#include <span>

#include "engine/render/effects/LifeCurve.h"
#include "engine/render/world/DrawList.h"

/// How a line or trail is drawn from its first point to its last.
struct LineStyle {
  float StartWidth = 0.2f, EndWidth = 0.2f;
  LifeColors Colors;
  /// How often the texture repeats along the whole line, and where it starts.
  float TextureScale = 1, TextureOffset = 0;
  bool LiesFlat = false;  ///< On the ground, instead of facing the viewer.
  bool Adds = false;
};

/// Draws a band through points of the world. One point draws nothing.
void DrawLine(std::span<const Vec3> points, const LineStyle& style, const Texture* picture, int layer, DrawList& list);

/// Remembers where something was, for the time a trail lasts.
class TrailPoints {
public:
  /// The trail's newest point; a new one starts only at some distance from the one before.
  void Add(Vec3 point, double now, float lifetime, float minDistance);
  void Clear() { _points.clear(); }
  bool IsEmpty() const { return _points.empty(); }
  /// Newest first.
  std::vector<Vec3> Points() const;

private:
  struct Point {
    Vec3 Position;
    double Time;
  };
  std::deque<Point> _points;
};

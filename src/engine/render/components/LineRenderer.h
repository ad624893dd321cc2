#pragma once
#include <span>

#include "engine/render/components/Renderer.h"
#include "engine/render/effects/EffectArt.h"
#include "engine/render/effects/LineShape.h"

/// A band through points. With fewer than two it shows nothing.
class LineRenderer : public Renderer, public LineStyle {
public:
  LineForm Form = LineForm::Plain;
  bool WorldSpace = true;  ///< Else the points move, turn and scale with the node.
  int32_t Order = 0;
  FIELDS(StartWidth, EndWidth, Colors, TextureScale, TextureOffset, LiesFlat, Adds, Form, WorldSpace, Order)

  const std::vector<Vec3>& Points() const { return _points; }
  size_t PointCount() const { return _points.size(); }
  void SetPointCount(size_t count) { _points.resize(count); }
  void SetPoint(size_t index, Vec3 point) { _points.at(index) = point; }
  void SetPoints(std::span<const Vec3> points) { _points.assign(points.begin(), points.end()); }

  Bounds WorldBounds() const override;

protected:
  void Collect(DrawList& list) override;

private:
  std::vector<Vec3> WorldPoints() const;
  std::vector<Vec3> _points;
};

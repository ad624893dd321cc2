#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Vector.h"

/// A filled shape as closed polygons: what glyphs and icons are before they become distance fields. Points are texels
/// of the field to come, y up; curves are cut into pieces that stray less than a tenth of a texel.
class Outline {
public:
  struct Line {
    Vec2 A, B;
  };

  void MoveTo(Vec2 point);  ///< Closes the polygon before it.
  void LineTo(Vec2 point);
  void CurveTo(Vec2 control, Vec2 point);
  void CurveTo(Vec2 control1, Vec2 control2, Vec2 point);
  void Close();

  /// Adds the path of an SVG `d` attribute, scaled and turned upright: `height` is the picture's height in SVG units.
  /// False where the path is broken; what stood before the fault is kept.
  [[nodiscard]] bool AddSvg(std::string_view path, float scale, float height);

  const std::vector<Line>& Lines() const { return _lines; }
  /// The pieces of lines with the shape on one side only. Fonts and icons are put together from parts that overlap;
  /// their lines inside the shape are no edge.
  std::vector<Line> Edges() const;

private:
  std::vector<Line> _lines;
  Vec2 _start{0, 0}, _point{0, 0};
};

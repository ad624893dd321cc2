/*
 * Makes a picture of an outline whose texels tell how far they are from its edge, and on which
 * side. One pass over Edges() finds the distances, another over Lines() marks where rows cross the
 * outline, and the last joins both into bytes. All passes share one grid, whose margin of Outside
 * leaves room for the values to fade to 0.
 */
#include "engine/ui/text/DistanceField.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/ui/text/Outline.h"

namespace {
/// Lowers the squared distances of a row's texels from `first` on to those from a line.
void NearRow(float* squared, int count, Vec2 firstTexel, Vec2 a, Vec2 along, float inverse) {
  float x = firstTexel.x - a.x, y = firstTexel.y - a.y;
  // t tells where on the line the nearest point lies, from 0 at its start to 1 at its end. For a
  // line from (0, 0) to (4, 0), the texel (6, 3) has t = 1.5, cut to 1, so its squared distance is
  // 2 * 2 + 3 * 3 = 13.
  float start = (x * along.x + y * along.y) * inverse, step = along.x * inverse;
#pragma clang loop vectorize(enable) interleave(enable)
  for (int i = 0; i < count; ++i) {
    float t = start + step * float(i);
    t = t < 0 ? 0 : t;
    t = t > 1 ? 1 : t;
    float dx = x + float(i) - t * along.x, dy = y - t * along.y;
    float distance = dx * dx + dy * dy;
    squared[i] = distance < squared[i] ? distance : squared[i];
  }
}
}  // namespace

DistanceField DistanceField::Make(const Outline& outline) {
  DistanceField field;
  if (outline.Lines().empty()) return field;

  Vec2 low(1e9f), high(-1e9f);
  // Starts of lines are enough for the bounds as long as the contours are closed, since each end
  // is then a start too.
  for (auto& [a, b] : outline.Lines()) low = glm::min(low, a), high = glm::max(high, a);
  low = glm::floor(low - Outside), high = glm::ceil(high + Outside);
  field.Min = low;
  field.Width = int(high.x - low.x), field.Height = int(high.y - low.y);
  int width = field.Width, height = field.Height;

  // Starting at the square of Outside, texels that no edge comes near end as 0 when they lie
  // outside.
  std::vector<float> squared(size_t(width * height), Outside * Outside);
  std::vector<int> winding(size_t((width + 1) * height));  // changes from one texel's centre to the next
  for (auto& line : outline.Edges()) {
    Vec2 a = line.A - low - 0.5f, b = line.B - low - 0.5f, along = b - a;  // texel centres are whole numbers now
    float inverse = 1 / glm::dot(along, along);
    float below = std::min(a.y, b.y), above = std::max(a.y, b.y);
    float left = std::min(a.x, b.x), right = std::max(a.x, b.x);
    int lastRow = std::min(height - 1, int(above + Outside));
    for (int row = std::max(0, int(std::ceil(below - Outside))); row <= lastRow; ++row) {
      float away = std::max({0.0f, below - float(row), float(row) - above});
      // Only the part of the row within Outside of the edge's box is visited. Were Outside 5 and
      // the row 3 away, it would reach 4 to either side.
      float reach = std::sqrt(Outside * Outside - away * away);
      int from = std::max(0, int(std::ceil(left - reach))), to = std::min(width - 1, int(right + reach));
      if (from <= to) NearRow(&squared[size_t(row * width + from)], to - from + 1, {from, row}, a, along, inverse);
    }
  }
  for (auto& line : outline.Lines()) {
    Vec2 a = line.A - low - 0.5f, b = line.B - low - 0.5f, along = b - a;
    // The upper end doesn't count, so a corner on a row between two rising lines is crossed once,
    // not twice. Level lines have no rows, which also keeps along.y from being 0 in the division.
    for (int row = int(std::ceil(std::min(a.y, b.y))); float(row) < std::max(a.y, b.y); ++row) {
      int column = int(std::ceil(a.x + along.x * (float(row) - a.y) / along.y));
      // A crossing at 2.3 counts from column 3 on. The spare column at the end takes those to the
      // right of the last texel.
      winding[size_t(row * (width + 1) + std::clamp(column, 0, width))] += along.y > 0 ? 1 : -1;
    }
  }

  field.Texels.resize(squared.size());
  for (int row = 0; row < height; ++row) {
    int turns = 0;
    for (int column = 0; column < width; ++column) {
      // Rising and falling lines cancel out, so the sum is 0 outside and in holes that run the
      // other way round; overlapping contours of one direction stay filled.
      turns += winding[size_t(row * (width + 1) + column)];
      size_t texel = size_t(row * width + column);
      float distance = std::sqrt(squared[texel]);
      float value = turns != 0 ? Outside + std::min(distance, Inside) : Outside - distance;
      field.Texels[texel] = uint8_t(value * (255 / Range) + 0.5f);
    }
  }
  return field;
}

#include "engine/ui/text/Outline.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace {
constexpr float tolerance = 0.1f;

/// How many pieces a curve needs, from the size of its second differences.
int Pieces(float bend) { return std::clamp(int(std::ceil(std::sqrt(bend / (8 * tolerance)))), 1, 32); }
/// A line with the places, 0 to 1, where others cross it. Sorted by their lower ends, so that a search can stop early.
struct Crossed {
  Outline::Line line;
  float below, above;
  std::vector<float> cuts;
};

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

void CutEachOther(Crossed& one, Crossed& other) {
  Vec2 a = one.line.B - one.line.A, b = other.line.B - other.line.A, between = other.line.A - one.line.A;
  float area = Cross(a, b);
  if (area == 0) return;
  float t = Cross(between, b) / area, u = Cross(between, a) / area;
  constexpr float end = 1e-4f;
  if (t < -end || t > 1 + end || u < -end || u > 1 + end) return;
  if (t > end && t < 1 - end) one.cuts.push_back(t);
  if (u > end && u < 1 - end) other.cuts.push_back(u);
}

/// How often the shape winds around the right side of a point on a line; that line itself doesn't count.
int WindingBeside(const std::vector<Crossed>& lines, const Crossed& own, Vec2 point) {
  int turns = 0;
  for (auto& other : lines) {
    if (other.below > point.y) break;
    if (other.above <= point.y || &other == &own) continue;
    Vec2 a = other.line.A, along = other.line.B - a;
    if (a.x + along.x * (point.y - a.y) / along.y > point.x) turns += along.y > 0 ? 1 : -1;
  }
  return turns;
}
}  // namespace

std::vector<Outline::Line> Outline::Edges() const {
  std::vector<Crossed> lines;
  lines.reserve(_lines.size());
  // Level lines have neither a left nor a right side, so all is slanted a little while sides are told apart.
  auto slant = [](Vec2 p, float by) { return Vec2(p.x, p.y + p.x * by); };
  constexpr float slope = 0.0013717f;
  for (auto& line : _lines) {
    Vec2 a = slant(line.A, slope), b = slant(line.B, slope);
    lines.push_back({{a, b}, std::min(a.y, b.y), std::max(a.y, b.y)});
  }
  std::ranges::sort(lines, {}, &Crossed::below);
  for (size_t i = 0; i < lines.size(); ++i) {
    auto [left, right] = std::minmax(lines[i].line.A.x, lines[i].line.B.x);
    for (size_t j = i + 1; j < lines.size() && lines[j].below <= lines[i].above; ++j) {
      auto& other = lines[j].line;
      if (std::max(other.A.x, other.B.x) >= left && std::min(other.A.x, other.B.x) <= right) {
        CutEachOther(lines[i], lines[j]);
      }
    }
  }

  std::vector<Line> edges;
  edges.reserve(lines.size());
  for (auto& own : lines) {
    std::ranges::sort(own.cuts);
    own.cuts.push_back(1);
    Vec2 from = own.line.A, along = own.line.B - from;
    for (float last = 0; float cut : own.cuts) {
      int right = WindingBeside(lines, own, from + along * ((last + cut) / 2)), left = right + (along.y > 0 ? 1 : -1);
      if ((right == 0) != (left == 0)) {
        edges.push_back({slant(from + along * last, -slope), slant(from + along * cut, -slope)});
      }
      last = cut;
    }
  }
  return edges;
}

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
  float bend =
      std::max(glm::length(from - 2.0f * control1 + control2), glm::length(control1 - 2.0f * control2 + point));
  int pieces = Pieces(6 * bend);
  for (int i = 1; i < pieces; ++i) {
    float t = float(i) / float(pieces), s = 1 - t;
    LineTo(s * s * s * from + 3 * s * s * t * control1 + 3 * s * t * t * control2 + t * t * t * point);
  }
  LineTo(point);
}

void Outline::Close() { LineTo(_start); }

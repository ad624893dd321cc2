/*
 * Reads the path data of an SVG picture into an outline. The loop in AddSvg takes one command per
 * round: Reader yields its letter, numbers and flags, and Pen turns the points upright, scales
 * them and passes them on as lines and curves. Pen keeps the current point in SVG units, as
 * relative commands, mirrored control points and arcs need it there. Reader doesn't stop at a bad
 * number but sets `Broken`, which ends the loop after that command.
 */
#include <cctype>
#include <charconv>
#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/ui/text/Outline.h"

namespace {
/// Reads the letters, numbers and flags of a path; numbers may touch each other ("1.5.5-3").
class Reader {
public:
  explicit Reader(std::string_view text) : _text(text) {}

  bool AtEnd() { return Skip(), _text.empty(); }
  bool AtLetter() { return !AtEnd() && std::isalpha((unsigned char)_text.front()); }
  char Letter() {
    char letter = _text.front();
    _text.remove_prefix(1);
    return letter;
  }

  // Takes as many characters as make a number, so "1.5.5-3" reads as 1.5, 0.5 and -3. The plus is
  // skipped by hand because from_chars doesn't accept one.
  float Number() {
    Skip();
    if (_text.starts_with('+')) _text.remove_prefix(1);
    float value = 0;
    auto [end, error] = std::from_chars(_text.data(), _text.data() + _text.size(), value);
    if (error != std::errc()) Broken = true;
    _text.remove_prefix(size_t(end - _text.data()));
    return value;
  }

  // Takes a single digit, since flags may touch what follows: "0110" is the flags 0 and 1 and then
  // the number 10.
  bool Flag() {
    Skip();
    if (!_text.starts_with('0') && !_text.starts_with('1')) return Broken = true, false;
    return Letter() == '1';
  }

  bool Broken = false;

private:
  void Skip() {
    while (!_text.empty() && (_text.front() == ',' || std::isspace((unsigned char)_text.front())))
      _text.remove_prefix(1);
  }
  std::string_view _text;
};

/// Turns SVG points (y down) into those of the outline.
class Pen {
public:
  Pen(Outline& outline, float scale, float height) : _outline(outline), _scale(scale), _height(height) {}

  Vec2 At{0, 0}, Start{0, 0};

  void Move(Vec2 p) { _outline.MoveTo(Map(At = Start = p)); }
  void Line(Vec2 p) { _outline.LineTo(Map(At = p)); }
  void Curve(Vec2 c, Vec2 p) { _outline.CurveTo(Map(c), Map(At = p)); }
  void Curve(Vec2 c1, Vec2 c2, Vec2 p) { _outline.CurveTo(Map(c1), Map(c2), Map(At = p)); }
  void Close() {
    _outline.Close();
    At = Start;
  }

  /// An elliptic arc as cubic curves, by the conversion from end points to centre that the SVG standard gives.
  void Arc(Vec2 radii, float degrees, bool large, bool sweep, Vec2 to) {
    radii = glm::abs(radii);
    if (radii.x == 0 || radii.y == 0 || to == At) return Line(to);
    float turn = degrees * std::numbers::pi_v<float> / 180, c = std::cos(turn), s = std::sin(turn);
    // Into a space where the ellipse is a circle of radius 1, and back. Both refer to `radii`
    // itself, so they follow when it grows below.
    auto toCircle = [&](Vec2 v) { return Vec2(c * v.x + s * v.y, c * v.y - s * v.x) / radii; };
    auto fromCircle = [&](Vec2 v) { return v *= radii, Vec2(c * v.x - s * v.y, s * v.x + c * v.y); };

    Vec2 half = toCircle((At - to) * 0.5f);
    float length = glm::dot(half, half);
    // Radii too small to span both points grow until they just do: radius 1 over a distance of 4
    // gives a length of 4, and the radii double.
    if (length > 1) radii *= std::sqrt(length), half = toCircle((At - to) * 0.5f), length = 1;
    // Two circles of this size pass through both points; the flags choose the one whose centre is
    // used.
    float away = std::sqrt(std::max(0.0f, 1 / length - 1)) * (large == sweep ? -1.0f : 1.0f);
    Vec2 center = Vec2(half.y, -half.x) * away;
    Vec2 middle = (At + to) * 0.5f;

    float from = std::atan2(half.y - center.y, half.x - center.x);
    float sweepAngle = std::atan2(-half.y - center.y, -half.x - center.x) - from;
    constexpr float circle = 2 * std::numbers::pi_v<float>;
    // atan2 leaves the difference of the angles open by a full turn; the sweep flag settles which
    // way round to go.
    if (sweep && sweepAngle < 0) sweepAngle += circle;
    if (!sweep && sweepAngle > 0) sweepAngle -= circle;

    // One curve per quarter turn at most. The small deduction keeps a rounding error from adding a
    // part: a half circle gets 2, not 3.
    int parts = std::max(1, int(std::ceil(std::abs(sweepAngle) / (circle / 4) - 0.001f)));
    float step = sweepAngle / float(parts), handle = 4.0f / 3 * std::tan(step / 4);
    for (int i = 0; i < parts; ++i) {
      float a = from + step * float(i), b = a + step;
      Vec2 p1(std::cos(a), std::sin(a)), p2(std::cos(b), std::sin(b));
      // The last part ends exactly at the given point, so that rounding neither leaves a gap nor
      // shifts what comes next.
      Vec2 end = i + 1 == parts ? to : middle + fromCircle(center + p2);
      Curve(middle + fromCircle(center + p1 + handle * Vec2(-p1.y, p1.x)),
            middle + fromCircle(center + p2 - handle * Vec2(-p2.y, p2.x)), end);
    }
  }

private:
  // With height 100 and scale 0.5, the point (10, 20) becomes (5, 40).
  Vec2 Map(Vec2 p) const { return Vec2(p.x, _height - p.y) * _scale; }

  Outline& _outline;
  float _scale, _height;
};
}  // namespace

bool Outline::AddSvg(std::string_view path, float scale, float height) {
  Reader in(path);
  Pen pen(*this, scale, height);
  char command = 0, previous = 0;
  Vec2 control{0, 0};  // of the curve before, which S and T mirror

  while (!in.AtEnd() && !in.Broken) {
    // Without a new letter the last command repeats with further numbers. At the start and after
    // "z" there is none to repeat.
    if (in.AtLetter()) {
      command = in.Letter();
    } else if (command == 0 || (command | 32) == 'z') {
      return false;
    }
    char kind = char(command | 32);
    // Small letters count from the current point. It is fetched once per command, so all points of
    // a curve are relative to where the curve begins.
    Vec2 base = command == kind ? pen.At : Vec2(0);
    auto point = [&] {
      // Read in a statement of its own, as C++ doesn't fix the order in which arguments are
      // evaluated, and y could be read first.
      float x = in.Number();
      return base + Vec2(x, in.Number());
    };
    // With the pen at (10, 0) and the last control point at (8, 3) this is (12, -3). After a
    // command of another kind it is the pen's own place.
    auto mirrored = [&](char a, char b) { return previous == a || previous == b ? 2.0f * pen.At - control : pen.At; };

    switch (kind) {
      case 'm':
        pen.Move(point());
        // Keeps the case: "m" goes on as "l" and "M" as "L".
        command = char(command - 'm' + 'l');  // further pairs are lines
        break;
      case 'l': pen.Line(point()); break;
      case 'h': pen.Line({base.x + in.Number(), pen.At.y}); break;
      case 'v': pen.Line({pen.At.x, base.y + in.Number()}); break;
      case 'z': pen.Close(); break;
      case 'c':
      case 's': {
        Vec2 first = kind == 'c' ? point() : mirrored('c', 's');
        control = point();
        pen.Curve(first, control, point());
        break;
      }
      case 'q':
      case 't': {
        control = kind == 'q' ? point() : mirrored('q', 't');
        pen.Curve(control, point());
        break;
      }
      case 'a': {
        float x = in.Number(), y = in.Number(), turn = in.Number();
        bool large = in.Flag(), sweep = in.Flag();
        pen.Arc({x, y}, turn, large, sweep, point());
        break;
      }
      default: return false;
    }
    previous = kind;
  }
  Close();
  return !in.Broken;
}

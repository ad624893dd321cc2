#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Vector.h"

// Values of interface nodes that prefabs write in words.

/// A place in a rectangle: 0 is left and below, 1 right and above. "Center", "Top", "BottomLeft", …, or two numbers.
struct Spot {
  Vec2 At{0.5f, 0.5f};

  static std::optional<Spot> Parse(std::string_view text);
  std::string ToText() const;
};

/// The part of its parent that a box hangs on: a spot, or a stretch between two, with which it grows and shrinks.
/// "Fill", a spot, or four numbers: the lower left and the upper right one.
struct Anchors {
  Vec2 Min{0.5f, 0.5f}, Max{0.5f, 0.5f};

  static std::optional<Anchors> Parse(std::string_view text);
  std::string ToText() const;
  bool IsStretched(int axis) const { return Min[axis] != Max[axis]; }
};

/// Width and height as they are asked for: "300 60", "fill 60", "auto", "fill auto". `auto` takes what the content
/// needs; `fill` takes all that the parent has, in a row or column what the others leave.
struct BoxSize {
  Vec2 Value{100, 100};  ///< Where the anchors are stretched, what comes on top of the stretch.
  bool Auto[2] = {true, true};
  bool Fill[2] = {false, false};

  static std::optional<BoxSize> Parse(std::string_view text);
  std::string ToText() const;
};

/// Widths along the sides of a box: left, below, right, above. One number stands for all, two for the sides and for
/// below and above.
struct Edges {
  Vec4 Widths{0, 0, 0, 0};

  static std::optional<Edges> Parse(std::string_view text);
  std::string ToText() const;
  float Both(int axis) const { return Widths[axis] + Widths[axis + 2]; }
};

/// Radii of the corners: upper left, upper right, lower right, lower left. One number stands for all, two for the upper
/// and the lower ones.
struct Corners {
  Vec4 Radii{0, 0, 0, 0};

  static std::optional<Corners> Parse(std::string_view text);
  std::string ToText() const;
};

#pragma once
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/animation/ClipCurve.h"
#include "engine/core/FieldType.h"

/// One property that a clip changes: of which node, and how.
struct ClipTrack {
  enum class Kind {
    Position,
    Rotation,  ///< Keyed in degrees.
    Scale,
    Active,
    Numbers,  ///< A field of one to four floats: also vectors and colours.
    Whole,    ///< A field that holds a bool, an enum or a whole number.
    Text      ///< Any other field that can be written from a text; the curve tells which of `Texts`.
  };

  std::string Path;  ///< Below the animated node, which itself has the empty path.
  Kind What = Kind::Position;
  /// Works on the place that the node has without animation: moves it on, turns it further, stretches it. So one clip
  /// serves figures of any build.
  bool IsRelative = false;
  const std::type_info* Component = nullptr;  // null for the node's own properties
  std::string Field;
  const FieldType* Type = nullptr;
  int32_t Floats = 0;  ///< How many a field of `Numbers` has.
  ClipCurve Curve;
  std::vector<std::string> Texts;
  std::string Where;  ///< File, line and element, for reports.
};

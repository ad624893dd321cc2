#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"

/// A value between two ends, drawn anew for each particle. As text: "2" or "1..3".
struct ValueSpan {
  float Min = 0, Max = 0;

  ValueSpan() = default;
  ValueSpan(float value) : Min(value), Max(value) {}
  ValueSpan(float min, float max) : Min(min), Max(max) {}

  ValueSpan operator*(float factor) const { return {Min * factor, Max * factor}; }
  bool operator==(const ValueSpan&) const = default;

  static std::optional<ValueSpan> Parse(std::string_view text);
  std::string ToText() const;
};

/// How a value goes over a life from 0 to 1, straight from key to key. As text: "0:0 0.2:1 1:0", or "0 1 0" for keys at
/// equal distances.
struct LifeCurve {
  std::vector<Vec2> Keys;  ///< Time and value; without any, the value is 1.

  float At(float time) const;
  bool operator==(const LifeCurve&) const = default;

  static std::optional<LifeCurve> Parse(std::string_view text);
  std::string ToText() const;
};

/// The same for colours: "0:#FFFFFF 1:#FFFFFF00", or "white #FFD24A #FFD24A00".
struct LifeColors {
  struct Key {
    float Time;
    Color Tint;
    bool operator==(const Key&) const = default;
  };
  std::vector<Key> Keys;  ///< Without any, the colour is white.

  Color At(float time) const;
  bool operator==(const LifeColors&) const = default;

  static std::optional<LifeColors> Parse(std::string_view text);
  std::string ToText() const;
};

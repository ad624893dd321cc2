#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/Layers.h"

/// A set of layers as a field: "all", "none" or names between blanks.
struct LayerMask {
  uint32_t Bits = Layers::All;

  operator uint32_t() const { return Bits; }
  bool Has(int32_t layer) const { return Bits >> layer & 1; }
  bool operator==(const LayerMask&) const = default;

  static std::optional<LayerMask> Parse(std::string_view text);
  std::string ToText() const;
};

#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A set of layers; content writes it as their names: "Wall Obstacle", "All".
struct LayerMask {
  uint32_t Bits = ~0u;

  static std::optional<LayerMask> Parse(std::string_view text);
  std::string ToText() const;

  operator uint32_t() const { return Bits; }
  bool operator==(const LayerMask&) const = default;
};

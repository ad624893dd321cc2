#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

/// The 32 layers that decide what cameras draw, lights reach and colliders meet. A name takes the next free number at
/// its first use; the game names its layers in one place at the start.
struct Layers {
  static int32_t Index(std::string_view name);
  static const std::string& Name(int32_t index);  ///< Empty where it has none.
  /// One bit for each of these layers.
  static uint32_t Mask(std::initializer_list<std::string_view> names);

  static constexpr uint32_t All = ~0u;
};

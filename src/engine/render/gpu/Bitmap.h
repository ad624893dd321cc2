#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Color.h"

/// Pixels in memory: red, green, blue, alpha, a byte each, not premultiplied. Rows run from bottom to top, as texture
/// coordinates do; reading and writing a PNG turns them.
struct Bitmap {
  int Width = 0, Height = 0;
  std::vector<uint8_t> Pixels;

  Bitmap() = default;
  Bitmap(int width, int height, Color fill = {0, 0, 0, 0});

  Color At(int x, int y) const;
  void Set(int x, int y, Color color);

  /// Nothing, with a line in the log, where the bytes are no PNG.
  static std::optional<Bitmap> FromPng(std::string_view bytes, std::string_view name = "image");
  static std::optional<Bitmap> Load(const std::string& path);
  [[nodiscard]] bool Save(const std::string& path) const;
};

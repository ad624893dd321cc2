/*
 * Holds a picture as bytes and moves it between memory and PNG files through libpng's simplified
 * interface. Load reads the file and leaves the decoding to FromPng, so both report failures the
 * same way, with a line in the log and an empty result. Rows are turned over on reading and on
 * writing, which keeps row 0 at the bottom in memory.
 */
#include "engine/render/gpu/Bitmap.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>

#include "engine/core/Log.h"

Bitmap::Bitmap(int width, int height, Color fill) : Width(width), Height(height), Pixels(size_t(width) * height * 4) {
  // The vector starts with zeros, which already is transparent black.
  if (fill == Color{0, 0, 0, 0}) return;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) Set(x, y, fill);
}

Color Bitmap::At(int x, int y) const {
  // Only the place in the whole buffer is checked, with an exception beyond its end, so x must
  // itself stay below Width.
  const uint8_t* p = &Pixels.at((size_t(y) * Width + x) * 4);
  return {p[0] / 255.f, p[1] / 255.f, p[2] / 255.f, p[3] / 255.f};
}

void Bitmap::Set(int x, int y, Color color) {
  uint8_t* p = &Pixels.at((size_t(y) * Width + x) * 4);
  const float parts[] = {color.R, color.G, color.B, color.A};
  // Clamping comes first, as a value outside 0 to 1 would not fit the byte; 0.5 becomes 128.
  for (int i = 0; i < 4; ++i) p[i] = uint8_t(std::lround(std::clamp(parts[i], 0.f, 1.f) * 255));
}

std::optional<Bitmap> Bitmap::FromPng(std::string_view bytes, std::string_view name) {
  png_image png{.version = PNG_IMAGE_VERSION};
  if (png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) {
    // Must be set before PNG_IMAGE_SIZE, which reckons with it; libpng converts other kinds of PNG
    // to it.
    png.format = PNG_FORMAT_RGBA;
    Bitmap image;
    image.Width = int(png.width);
    image.Height = int(png.height);
    image.Pixels.resize(PNG_IMAGE_SIZE(png));
    // A negative stride stores the first row of the file last.
    if (png_image_finish_read(&png, nullptr, image.Pixels.data(), -int(png.width * 4), nullptr)) return image;
  }
  // Both a bad header and bad pixel data end up here.
  LogError("Can't read " + std::string(name) + ": " + png.message);
  png_image_free(&png);
  return {};
}

std::optional<Bitmap> Bitmap::Load(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) {
    LogError("Can't open " + path);
    return {};
  }
  const std::string bytes{std::istreambuf_iterator<char>(file), {}};
  return FromPng(bytes, path);
}

bool Bitmap::Save(const std::string& path) const {
  png_image png{.version = PNG_IMAGE_VERSION};
  png.width = png_uint_32(Width);
  png.height = png_uint_32(Height);
  png.format = PNG_FORMAT_RGBA;
  // The negative stride writes the last row in memory first, the reverse of FromPng.
  if (png_image_write_to_file(&png, path.c_str(), 0, Pixels.data(), -(Width * 4), nullptr)) return true;
  LogError("Can't write " + path + ": " + png.message);
  return false;
}

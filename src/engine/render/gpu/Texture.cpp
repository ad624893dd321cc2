/*
 * Makes GL textures from a size, a bitmap or a PNG of the content folder, then refills and binds
 * them. The constructors make the storage and pass pixels to Update, which also makes the smaller
 * levels. Load shares textures by path through a static cache. Without a display there is no GL
 * name: uploads are skipped, size and options are still kept, and Bind reads the file again once a
 * display is there.
 */
#include "engine/render/gpu/Texture.h"

#include <epoxy/gl.h>
#include <png.h>

#include "engine/core/Handle.h"
#include "engine/data/Content.h"

namespace {

struct PixelFormat {
  GLint Stored;
  GLenum Order, Type;
};

PixelFormat FormatOf(Texture::Format format) {
  switch (format) {
    case Texture::Format::Gray: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Texture::Format::HalfColor: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    case Texture::Format::Color: break;
  }
  return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

unsigned MakeTexture() {
  GLuint id = 0;
  if (Gpu::IsOpen()) glGenTextures(1, &id);
  return id;
}

/// The bitmap with pixels that can't be seen in the colour of those beside them. Most pictures hold black there, which
/// would show as a dark rim wherever they are drawn larger or smaller.
std::vector<uint8_t> WithHiddenFilled(const Bitmap& image) {
  // Colours are read from the untouched image and written to the copy, so a filled pixel doesn't
  // feed its neighbours and colour spreads by one pixel only. Alpha stays 0: a hidden pixel
  // between visible reds of 200 and 100 gets 150 and is still hidden.
  std::vector<uint8_t> pixels = image.Pixels;
  for (int y = 0; y < image.Height; ++y) {
    for (int x = 0; x < image.Width; ++x) {
      const size_t pixel = (size_t(y) * image.Width + x) * 4;
      if (pixels[pixel + 3] != 0) continue;
      int sums[3] = {}, count = 0;
      for (int row = std::max(0, y - 1); row <= std::min(y + 1, image.Height - 1); ++row) {
        for (int column = std::max(0, x - 1); column <= std::min(x + 1, image.Width - 1); ++column) {
          const uint8_t* near = &image.Pixels[(size_t(row) * image.Width + column) * 4];
          if (near[3] == 0) continue;
          for (int i = 0; i < 3; ++i) sums[i] += near[i];
          ++count;
        }
      }
      // With no visible pixel around it there is nothing to divide by, and the pixel keeps its
      // colour.
      for (int i = 0; i < 3 && count > 0; ++i) pixels[pixel + i] = uint8_t(sums[i] / count);
    }
  }
  return pixels;
}

/// Of a PNG file, without decoding it; nothing where it is none.
std::optional<Int2> SizeOf(const std::string& file) {
  png_image png{.version = PNG_IMAGE_VERSION};
  if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return {};
  const Int2 size(png.width, png.height);
  png_image_free(&png);
  return size;
}

}  // namespace

Texture::Texture(Int2 size, Options options) : _size(size), _options(options), _name(MakeTexture()) {
  if (!_name) return;
  glBindTexture(GL_TEXTURE_2D, _name.Id());
  const PixelFormat format = FormatOf(options.Kind);
  glTexImage2D(GL_TEXTURE_2D, 0, format.Stored, size.x, size.y, 0, format.Order, format.Type, nullptr);

  const GLint near = options.Smooth ? GL_LINEAR : GL_NEAREST;
  const GLint wrap = options.Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
  // Magnifying can't use smaller levels, so Mipmaps changes this filter alone. It needs the levels
  // that Update makes.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, options.Mipmaps ? GL_LINEAR_MIPMAP_LINEAR : near);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

Texture::Texture(const Bitmap& image, Options options) : Texture(Int2(image.Width, image.Height), options) {
  if (_name) Update({0, 0}, _size, WithHiddenFilled(image).data());
}

Ref<Texture> Texture::Load(const std::string& path) {
  static ContentCache<Handle<Texture>> known;
  if (Handle<Texture> shared = known.Entries()[path]) return Ref<Texture>(shared.get());
  const auto file = Content::Read(path + ".png");
  if (!file) return nullptr;
  const Options options{.Repeat = true, .Mipmaps = true};
  Ref<Texture> texture;
  // Without a display the header alone is read, for the size. With one, or where that fails, the
  // whole picture is decoded.
  if (const auto size = Gpu::IsOpen() ? std::nullopt : SizeOf(*file)) {
    texture = New<Texture>(*size, options);  // nobody will see more of it
  } else if (const auto image = Bitmap::FromPng(*file, path + ".png")) {
    texture = New<Texture>(*image, options);
  } else {
    return nullptr;
  }
  texture->_path = path;
  known.Entries()[path] = texture;
  return texture;
}

Texture::~Texture() {
  if (const GLuint id = _name.Id()) glDeleteTextures(1, &id);
}

void Texture::Update(Int2 corner, Int2 size, const uint8_t* pixels) {
  if (!_name || size.x <= 0 || size.y <= 0) return;
  glBindTexture(GL_TEXTURE_2D, _name.Id());
  const PixelFormat format = FormatOf(_options.Kind);
  glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, size.x, size.y, format.Order, format.Type, pixels);
  // Makes the whole chain again, however small the rectangle was.
  if (_options.Mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::Bind(int slot) const {
  if (!Gpu::IsOpen()) return;
  if (!_name && !_path.empty()) {
    const auto file = Content::Read(_path + ".png");
    if (const auto image = file ? Bitmap::FromPng(*file, _path + ".png") : std::nullopt) {
      // Takes just the GL name out of a temporary texture; size, options and path stay. Where the
      // file can't be read, the name stays empty and the next Bind tries again.
      _name = std::move(Texture(*image, _options)._name);
    }
  }
  glActiveTexture(GL_TEXTURE0 + slot);
  glBindTexture(GL_TEXTURE_2D, _name.Id());
  // Update binds to whichever unit is active, so unit 0 is made active again.
  if (slot != 0) glActiveTexture(GL_TEXTURE0);
}

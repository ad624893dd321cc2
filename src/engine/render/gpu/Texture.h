#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/render/gpu/Gpu.h"

/// A picture on the GPU. Coordinates run from the lower left (0, 0) to the upper right (1, 1); the first row of bytes
/// is the lowest, as in Bitmap.
class Texture : public Object {
public:
  enum class Format { Color, Gray, HalfColor };  ///< Gray reads as (r, 0, 0, 1).
  struct Options {
    Format Kind = Format::Color;
    bool Smooth = true, Repeat = false, Mipmaps = false;
  };

  Texture() = default;
  /// Unset pixels are undefined.
  Texture(Int2 size, Options options);
  explicit Texture(const Bitmap& image) : Texture(image, {}) {}
  Texture(const Bitmap& image, Options options);
  ~Texture();
  Texture(Texture&&) noexcept = default;
  Texture& operator=(Texture&&) noexcept = default;

  /// A PNG of the content folder, by its path without ending; null, with a report, where there is none. It repeats, and
  /// is shared while somebody holds it.
  static Ref<Texture> Load(const std::string& path);
  const std::string& Path() const { return _path; }  ///< Empty for one made by code.

  /// False without a display, and for what was made for an earlier one. What came from a file comes back when it is
  /// next drawn.
  bool IsValid() const { return bool(_name); }
  Int2 Size() const { return _size; }
  /// Writes a rectangle of pixels: four bytes each, or one for Gray.
  void Update(Int2 corner, Int2 size, const uint8_t* pixels);
  void Bind(int slot = 0) const;

private:
  friend class RenderTarget;
  std::string _path;
  Int2 _size{0, 0};
  Options _options;
  mutable GpuName _name;
};

/// The same texture for those who keep it by a shared pointer, as the interface does.
inline std::shared_ptr<const Texture> Share(Ref<Texture> texture) {
  const Texture* raw = texture.get();
  return {raw, [texture](const Texture*) {}};
}

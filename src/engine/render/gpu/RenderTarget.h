#pragma once
#include "engine/core/Ref.h"
#include "engine/render/gpu/Texture.h"

/// A texture that can be drawn into: `Gpu::Draw(&target)`.
class RenderTarget : public Object {
public:
  enum class Parts { Color, ColorAndDepth, DepthOnly };  ///< Depth comes with a stencil, except for DepthOnly.

  RenderTarget() = default;
  /// Several samples for each pixel smooth the edges of triangles; such a target has no picture, only `CopyTo`.
  explicit RenderTarget(Int2 size, Parts parts = Parts::ColorAndDepth, Texture::Options options = {}, int samples = 1);
  ~RenderTarget();
  RenderTarget(RenderTarget&&) noexcept = default;
  RenderTarget& operator=(RenderTarget&&) noexcept = default;

  bool IsValid() const { return bool(_name); }
  Int2 Size() const { return _size; }
  /// What was drawn; of DepthOnly the depth, which a shader reads through a shadow sampler.
  const Texture& Picture() const { return *_texture; }
  /// The same for those who keep it: it may outlive the target.
  std::shared_ptr<const Texture> SharedPicture() const { return Share(_texture); }
  /// Copies the colours to another target, or to the screen for none. Sizes may differ where this has single samples.
  void CopyTo(const RenderTarget* other) const;
  /// Fills this target with what stands on the screen, scaled to its size.
  void CopyFromScreen() const;

private:
  friend class Gpu;
  unsigned Id() const { return _name.Id(); }
  static void Copy(unsigned source, Int2 from, const RenderTarget* target);

  Int2 _size{0, 0};
  Ref<Texture> _texture;
  GpuName _name, _depth, _samples;
};

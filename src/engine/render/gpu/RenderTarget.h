#pragma once
#include "engine/render/gpu/Texture.h"

/// A texture that can be drawn into: `Gpu::Draw(&target)`.
class RenderTarget {
public:
  enum class Parts { Color, ColorAndDepth, DepthOnly };  ///< Depth comes with a stencil, except for DepthOnly.

  RenderTarget() = default;
  /// Several samples for each pixel smooth the edges of triangles; such a target has no picture, only `CopyTo`.
  explicit RenderTarget(Int2 size, Parts parts = Parts::ColorAndDepth, Texture::Options options = {}, int samples = 1);
  ~RenderTarget();
  RenderTarget(RenderTarget&&) noexcept = default;
  RenderTarget& operator=(RenderTarget&&) noexcept = default;

  bool IsValid() const { return bool(_name); }
  Int2 Size() const { return _texture.Size(); }
  /// What was drawn; of DepthOnly the depth, which a shader reads through a shadow sampler.
  const Texture& Picture() const { return _texture; }
  /// Copies the colours to another target, or to the screen for none. Sizes may differ where this has single samples.
  void CopyTo(const RenderTarget* other) const;

private:
  friend class Gpu;
  unsigned Id() const { return _name.Id(); }
  Texture _texture;
  GpuName _name, _depth, _samples;
};

#pragma once
#include "engine/render/gpu/Texture.h"

/// A texture that can be drawn into: `Gpu::Draw(&target)`.
class RenderTarget {
public:
  enum class Parts { Color, ColorAndDepth, DepthOnly };  ///< Depth comes with a stencil, except for DepthOnly.

  RenderTarget() = default;
  explicit RenderTarget(Int2 size, Parts parts = Parts::ColorAndDepth, Texture::Options options = {});
  ~RenderTarget();
  RenderTarget(RenderTarget&&) noexcept = default;
  RenderTarget& operator=(RenderTarget&&) noexcept = default;

  Int2 Size() const { return _texture.Size(); }
  /// What was drawn; of DepthOnly the depth, which a shader reads through a shadow sampler.
  const Texture& Picture() const { return _texture; }

private:
  friend class Gpu;
  unsigned Id() const { return _name.Id(); }
  Texture _texture;
  GpuName _name, _depth;
};

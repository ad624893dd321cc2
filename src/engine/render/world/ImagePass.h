#pragma once
#include "engine/render/gpu/Geometry.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/gpu/Shader.h"
#include "engine/render/world/Material.h"

/// Works on whole images: plain copies and copies through a material.
class ImagePass {
public:
  /// Fills the target (the screen for none) with the picture, scaled to its size. A material of an image shader changes
  /// it on the way: `Custom/BlurEffect` sums ten weights `_Weights` along `_Offsets` to both sides, `Custom/InnerBlur`
  /// softens towards the edges and dyes by `_Color`.
  void Copy(const Texture& from, const RenderTarget* to, const Material* through = nullptr);

  /// Draws one triangle over the whole target with a program of the caller, whose fragment stage gets `in vec2 uv`.
  void Fill(const Shader& shader, const RenderTarget* to,
            const DrawState& state = {.DepthTest = false, .DepthWrite = false});
  static Shader MakeShader(std::string_view name, std::string_view fragment);

private:
  Geometry _triangle;
  Shader _copy, _blur, _innerBlur;
};

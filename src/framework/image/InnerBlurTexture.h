#pragma once
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/world/Material.h"
#include "engine/ui/paint/Sprite.h"

/// A copy of a picture that softens towards its edges and takes on a colour there.
class InnerBlurTexture : public Object {
public:
  static constexpr const char* ShaderName = "Custom/InnerBlur";

  InnerBlurTexture(std::shared_ptr<const Texture> picture, Color color, int32_t blitCount);

  /// Makes it anew, as when the picture has changed.
  void Execute();

  const Texture& BluredTexture() const { return _result.Picture(); }
  /// A copy of the present result, for the interface.
  Ref<Sprite> GetSprite() const;

private:
  std::shared_ptr<const Texture> _picture;
  int32_t _blitCount;
  Ref<Material> _material = New<Material>(ShaderName);
  RenderTarget _result;
};

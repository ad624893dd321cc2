#pragma once
#include <array>

#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/world/Material.h"
#include "engine/ui/paint/Sprite.h"

/// A soft copy of a picture, a quarter as wide and high. It is made at once, and anew at every change of a value.
class GaussianBlurTexture : public Object {
public:
  static constexpr const char* ShaderName = "Custom/BlurEffect";
  static constexpr int32_t DownScale = 4;

  /// `offset` is the distance of the samples in pixels of the copy.
  explicit GaussianBlurTexture(std::shared_ptr<const Texture> picture, float blur = 100, float offset = 1);

  float Blur() const { return _blur; }
  void SetBlur(float blur);  ///< 10 to 1000: from hardly any to an even veil.
  float Offset() const { return _offset; }
  void SetOffset(float offset);  ///< 1 to 10.

  const Texture& BluredTexture() const { return _result.Picture(); }
  /// A copy of the present result, for the interface.
  Ref<Sprite> GetSprite() const;

  /// What each sample counts: that of the middle, then those at both sides. All together make 1.
  static std::array<float, 10> Weights(float blur);

private:
  void Run();

  std::shared_ptr<const Texture> _picture;
  float _blur, _offset;
  Ref<Material> _material = New<Material>(ShaderName);
  RenderTarget _result, _spare;
};

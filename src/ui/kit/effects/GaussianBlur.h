#pragma once
#include <array>
#include <memory>

#include "engine/core/Asset.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/gpu/Texture.h"
#include "engine/render/world/Material.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/RawImage.h"

/// Shows a soft copy of a picture, half as wide and high, in a raw image. It needs a display.
class GaussianBlur : public Component {
public:
  /// Only the first call does anything. Without a picture of its own it takes the one that the image shows.
  void Initialize();
  void UpdateWeights();
  void Blur();

protected:
  void Awake() override { Initialize(); }

private:
  std::shared_ptr<const Texture> _source;
  Ref<Material> _material;
  Ref<RenderTarget> _rt1, _rt2;
  std::array<float, 10> _weights{};

  Asset<Texture> _texture;
  float _offset = 1;  // from sample to sample, in pixels of the copy
  float _blur = 100;
  Handle<RawImage> _renderer;
  FIELDS(_texture, _offset, _blur, _renderer)
};

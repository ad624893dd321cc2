/*
 * Shrinks a picture and blurs the copy in two passes, first across and then down. `Run` copies
 * `_picture` into `_result`, blurs that into `_spare` and then back, so the outcome ends in
 * `_result`. The constructor and both setters finish with it.
 */
#include "framework/image/GaussianBlurTexture.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

#include "engine/render/components/RenderWorld.h"
#include "framework/image/SpriteCopy.h"

GaussianBlurTexture::GaussianBlurTexture(std::shared_ptr<const Texture> picture, float blur, float offset)
    : _picture(std::move(picture)), _blur(blur), _offset(offset) {
  // A side under 4 pixels divides to 0, so 1 is the least.
  const Int2 size = glm::max(_picture->Size() / DownScale, Int2(1));
  _result = RenderTarget(size, RenderTarget::Parts::Color);
  _spare = RenderTarget(size, RenderTarget::Parts::Color);
  Run();
}

void GaussianBlurTexture::SetBlur(float blur) {
  _blur = std::clamp(blur, 10.0f, 1000.0f);
  Run();
}

void GaussianBlurTexture::SetOffset(float offset) {
  _offset = std::clamp(offset, 1.0f, 10.0f);
  Run();
}

std::array<float, 10> GaussianBlurTexture::Weights(float blur) {
  std::array<float, 10> weights;
  float sum = 0;
  for (int i = 0; i < 10; ++i) {
    const float x = 2.0f * float(i);
    // With a blur of 100 the divisor is 10, so the first side sample, at x = 2, gets exp(-0.2),
    // about 0.82. In the middle a blur of 0 would give 0 / 0.
    weights[i] = i == 0 ? 1 : std::exp(-0.5f * x * x / (0.001f * blur * blur));  // also with a blur of 0
    // A side weight counts twice, as it serves a sample on either side.
    sum += i == 0 ? weights[i] : 2 * weights[i];
  }
  for (float& weight : weights) weight /= sum;
  return weights;
}

void GaussianBlurTexture::Run() {
  const Vec2 size = _result.Size();
  RenderWorld::Copy(*_picture, _result);
  _material->Values.SetFloats("_Weights", Weights(_blur));
  // The division turns pixels of the copy into a share of its width: 1 of 480 is about 0.0021.
  _material->Values.SetVector("_Offsets", {_offset / size.x, 0, 0, 0});
  RenderWorld::Copy(_result.Picture(), _spare, _material.get());
  _material->Values.SetVector("_Offsets", {0, _offset / size.y, 0, 0});
  RenderWorld::Copy(_spare.Picture(), _result, _material.get());
}

Ref<Sprite> GaussianBlurTexture::GetSprite() const { return SpriteCopy(BluredTexture()); }

/*
 * Blurs a picture in two passes, across and then down, going back and forth between two half-size
 * targets, and gives the result to the raw image. Each Blur starts from the source again, so
 * repeated calls don't add up, and new weights count from the next one.
 */
#include "ui/kit/effects/GaussianBlur.h"

#include "engine/render/components/RenderWorld.h"
#include "framework/image/GaussianBlurTexture.h"

void GaussianBlur::Initialize() {
  // The material marks a finished setup; while no source is found it stays null, and a later call
  // tries again.
  if (_material) return;
  _source = _texture ? Share(Ref<Texture>(_texture)) : _renderer->GetTexture();
  if (!_source) return;

  _material = New<Material>(GaussianBlurTexture::ShaderName);
  // A picture of 101 by 1 gives 50 by 1, as the lower bound keeps a side from becoming 0.
  const Int2 size = glm::max(_source->Size() / 2, Int2(1));
  _rt1 = New<RenderTarget>(size, RenderTarget::Parts::Color);
  _rt2 = New<RenderTarget>(size, RenderTarget::Parts::Color);
  UpdateWeights();
}

void GaussianBlur::UpdateWeights() { _weights = GaussianBlurTexture::Weights(_blur); }

void GaussianBlur::Blur() {
  Initialize();
  if (!_source) return;

  const Vec2 size = _rt1->Size();
  RenderWorld::Copy(*_source, *_rt1);
  _material->Values.SetFloats("_Weights", _weights);
  // Turns pixels into texture coordinates: an offset of 1 at a width of 200 is 0.005.
  _material->Values.SetVector("_Offsets", {_offset / size.x, 0, 0, 0});
  RenderWorld::Copy(_rt1->Picture(), *_rt2, _material.get());
  _material->Values.SetVector("_Offsets", {0, _offset / size.y, 0, 0});
  RenderWorld::Copy(_rt2->Picture(), *_rt1, _material.get());
  _renderer->SetTexture(_rt1->SharedPicture());
}

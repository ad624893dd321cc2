#include "framework/image/InnerBlurTexture.h"

#include "engine/render/components/RenderWorld.h"
#include "framework/image/SpriteCopy.h"

InnerBlurTexture::InnerBlurTexture(std::shared_ptr<const Texture> picture, Color color, int32_t blitCount)
    : _picture(std::move(picture)), _blitCount(blitCount), _result(_picture->Size(), RenderTarget::Parts::Color) {
  _material->Values.SetColor("_Color", color);
  Execute();
}

/// Each pass begins with the picture itself, so more than one changes nothing.
void InnerBlurTexture::Execute() { RenderWorld::Copy(*_picture, _result, _blitCount > 0 ? _material.get() : nullptr); }

Ref<Sprite> InnerBlurTexture::GetSprite() const { return SpriteCopy(BluredTexture()); }

#pragma once
#include "engine/render/gpu/Bitmap.h"
#include "engine/render/gpu/Texture.h"
#include "engine/ui/paint/Sprite.h"

namespace Texture2DExtension {
/// Of the whole texture where no area is given, or it reaches beyond it.
Ref<Sprite> ToSprite(const Ref<Texture>& texture, std::optional<Rect> rect = {}, Vec4 border = Vec4(0));
/// Scales the pixels in place, blending between neighbours. A texture is made of the result: its own can't be read.
void Resize(Bitmap& picture, float rate);
}  // namespace Texture2DExtension

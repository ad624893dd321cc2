/*
 * Draws the picture into a new target and wraps that one in a sprite.
 */
#include "framework/image/SpriteCopy.h"

#include "engine/render/components/RenderWorld.h"

Ref<Sprite> SpriteCopy(const Texture& picture) {
  RenderTarget copy(picture.Size(), RenderTarget::Parts::Color);
  RenderWorld::Copy(picture, copy);
  return New<Sprite>("copy", copy.SharedPicture());
}

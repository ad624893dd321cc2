/*
 * Cuts sprites out of textures, and scales bitmaps by blending the four pixels around each place.
 */
#include "base/scene/Texture2DExtension.h"

Ref<Sprite> Texture2DExtension::ToSprite(const Ref<Texture>& texture, std::optional<Rect> rect, Vec4 border) {
  const Vec2 size = texture->Size();
  if (!rect || rect->Max().x > size.x || rect->Max().y > size.y) rect = Rect{{0, 0}, size};
  return New<Sprite>(texture->Path(), Share(texture), *rect, border);
}

void Texture2DExtension::Resize(Bitmap& picture, float rate) {
  Bitmap resized(int(float(picture.Width) * rate), int(float(picture.Height) * rate));
  // From 4 pixels to 8 the step is 3/8, so column 7 reads at 2.625, between pixels 2 and 3.
  const Vec2 step = Vec2(picture.Width - 1, picture.Height - 1) / Vec2(resized.Width, resized.Height);
  // The limit matters for a picture one pixel wide or high, where the next neighbour would lie
  // outside.
  auto at = [&](int x, int y) { return picture.At(std::min(x, picture.Width - 1), std::min(y, picture.Height - 1)); };

  for (int row = 0; row < resized.Height; ++row) {
    for (int column = 0; column < resized.Width; ++column) {
      Vec2 place = Vec2(column, row) * step;
      Int2 low = place;
      Vec2 part = place - Vec2(low);
      auto along = [&](int y) { return Lerp(at(low.x, y), at(low.x + 1, y), part.x); };
      resized.Set(column, row, Lerp(along(low.y), along(low.y + 1), part.y));
    }
  }
  picture = std::move(resized);
}

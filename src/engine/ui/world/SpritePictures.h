#pragma once
#include "engine/render/world/DrawList.h"

class Sprite;

/// Where a sprite's pixels are, for drawing it in the world. Icons have none of their own and are painted once.
struct SpritePicture {
  const Texture* Picture = nullptr;  ///< Null where there is nothing to show.
  Rect Uv{{0, 0}, {1, 1}};
  bool IsPremultiplied = false;

  static SpritePicture Of(const Sprite& sprite);
  Blend Mix() const { return IsPremultiplied ? Blend::Premultiplied : Blend::Alpha; }
  uint32_t Dye(Color tint) const;  ///< For the corners of what it is drawn on.
};

/*
 * Builds sprites from a texture, an icon or a frame, and loads one by its path, where a picture
 * file goes before an atlas entry.
 */
#include "engine/ui/paint/Sprite.h"

#include "engine/render/gpu/Texture.h"
#include "engine/ui/paint/SpriteAtlas.h"

namespace {
constexpr Vec2 iconSize{128, 128};
}

// The picture can't be null. It is copied, not moved, as its size is read in the same call.
Sprite::Sprite(std::string name, std::shared_ptr<const Texture> picture, Vec4 border)
    : Sprite(std::move(name), picture, Rect{{0, 0}, picture->Size()}, border) {}

Sprite::Sprite(std::string name, std::shared_ptr<const Texture> picture, Rect pixels, Vec4 border)
    : Name(std::move(name)), Picture(std::move(picture)), Pixels(pixels), Border(border) {}

Sprite::Sprite(std::string name, std::string icon, Ink ink)
    : Name(std::move(name)), Pixels{{0, 0}, iconSize}, Icon(std::move(icon)), Look(ink) {}

Sprite::Sprite(std::string name, Frame shape) : Name(std::move(name)), Pixels{{0, 0}, iconSize}, Shape(shape) {}

Ref<Sprite> Sprite::Load(const std::string& path) {
  // "SpriteAtlas/ItemIcon/coin" gives the atlas "SpriteAtlas/ItemIcon" and the name "coin".
  // Without a slash both are the whole path, since npos + 1 is 0.
  const size_t slash = path.rfind('/');
  const std::string name = path.substr(slash + 1);
  Ref<Sprite> sprite;
  if (auto texture = Texture::Load(path)) {
    sprite = New<Sprite>(name, Share(texture));
  } else if (auto atlas = SpriteAtlas::Load(path.substr(0, slash))) {
    sprite = atlas->Find(name);
  }
  if (sprite) sprite->_path = path;
  return sprite;
}

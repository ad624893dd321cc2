/*
 * Finds the texture and the part of it that show a sprite outside the interface. Sprites with a
 * picture use it directly; those with an icon are painted once into a render target, which is kept
 * by icon and ink. Dye then packs a tint to suit either kind.
 */
#include "engine/ui/world/SpritePictures.h"

#include <map>

#include "engine/render/gpu/RenderTarget.h"
#include "engine/ui/paint/Painter.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/text/Fonts.h"

namespace {

/// Painted icons by name and colours. All of it belongs to one display.
struct IconPictures {
  Fonts Letters;
  // Built from Letters, so it has to be declared after it.
  Painter Brush{Letters};
  std::map<std::pair<std::string, std::string>, RenderTarget> Painted;
  Texture Sign{Int2(1, 1), {}};  // valid as long as that display is open
};

const RenderTarget& PictureOf(const Sprite& sprite) {
  static std::unique_ptr<IconPictures> icons;
  // Once the display has closed, its pictures are useless, and the whole store is built anew.
  if (!icons || !icons->Sign.IsValid()) icons = std::make_unique<IconPictures>();

  const Ink& ink = sprite.Look;
  // The first request creates an empty entry, which is painted below. References into a std::map
  // stay valid while others are added.
  RenderTarget& target =
      icons->Painted[{sprite.Icon, ink.Fill.ToText() + ink.OutlineColor.ToText() + std::to_string(ink.Outline)}];
  if (target.IsValid()) return target;
  const Int2 size(sprite.Pixels.Size);
  target = RenderTarget(size);
  Gpu::Draw(&target);
  Gpu::Clear(Color{0, 0, 0, 0});
  icons->Brush.Begin(size, 1);
  icons->Brush.DrawSprite({{0, 0}, Vec2(size)}, sprite);
  icons->Brush.End();
  return target;
}

}  // namespace

SpritePicture SpritePicture::Of(const Sprite& sprite) {
  if (!Gpu::IsOpen()) return {};
  if (!sprite.Icon.empty()) return {.Picture = &PictureOf(sprite).Picture(), .IsPremultiplied = true};
  if (!sprite.Picture) return {};
  const Vec2 size(sprite.Picture->Size());
  // Pixels become shares of the texture: 64 of 256 is 0.25.
  return {.Picture = sprite.Picture.get(), .Uv = {sprite.Pixels.Min / size, sprite.Pixels.Size / size}};
}

uint32_t SpritePicture::Dye(Color tint) const {
  // Premultiplied colours carry their alpha: full red at alpha 0.5 becomes 0.5, 0, 0, 0.5.
  const float strength = IsPremultiplied ? tint.A : 1;
  return PackColor({tint.R * strength, tint.G * strength, tint.B * strength, tint.A});
}

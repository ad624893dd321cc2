/*
 * Draws a sprite as one textured quad around its node. OnFieldsSet makes a sprite from an icon
 * name, SetSprite takes a ready one, and both put it in _sprite, from which WorldBounds and
 * Collect take the size.
 */
#include "engine/ui/world/SpriteRenderer.h"

#include "engine/scene/Node.h"
#include "engine/ui/world/SpritePictures.h"

void SpriteRenderer::OnFieldsSet() {
  // With the icon unchanged, setting other fields neither rebuilds the sprite nor replaces one
  // given through SetSprite.
  if (Icon.empty() || Icon == _shownIcon) return;
  _shownIcon = Icon;
  _sprite = New<Sprite>(Icon, Icon, Ink{.Outline = 6});
}

Bounds SpriteRenderer::WorldBounds() const {
  const Node& node = GetNode();
  Bounds bounds;
  bounds.Add(node.Position());
  if (!_sprite) return bounds;
  const Vec2 half = _sprite->WorldSize() * 0.5f;
  for (Vec2 corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(-1, 1), Vec2(1, 1)}) {
    const Vec2 at = corner * half;
    bounds.Add(node.ToWorld(Facing == SpriteFacing::Ground ? Vec3(at.x, 0, at.y) : Vec3(at, 0)));
  }
  return bounds;
}

void SpriteRenderer::Collect(DrawList& list) {
  if (!_sprite) return;
  const SpritePicture picture = SpritePicture::Of(*_sprite);
  if (!picture.Picture) return;

  const Node& node = GetNode();
  RibbonItem& item = list.BeginRibbon(picture.Picture, picture.Mix(), node.Layer());
  item.Center = node.Position();
  item.Order = Order;
  const uint32_t color = picture.Dye(Color);
  const Vec2 half = _sprite->WorldSize() * 0.5f;
  const Vec3 scale = node.WorldScale();

  RibbonVertex corners[4];
  for (int i = 0; i < 4; ++i) {
    const Vec2 unit(i == 1 || i == 2 ? 1 : -1, i >= 2 ? 1 : -1), at = unit * half;
    // Flipping mirrors the texture coordinates and leaves the corners in place: with FlipX, corner
    // 0 at (-1, -1) reads (1, 0) instead of (0, 0).
    const Vec2 shown = unit * Vec2(FlipX ? -1 : 1, FlipY ? -1 : 1) * 0.5f + 0.5f;
    corners[i] = {.Position = item.Center, .Uv = picture.Uv.Min + picture.Uv.Size * shown, .Color = color};
    // The offset doesn't go through ToWorld, so the node's scale is applied here.
    if (Facing == SpriteFacing::Camera) corners[i].Offset = at * Vec2(scale);
    if (Facing == SpriteFacing::Node) corners[i].Position = node.ToWorld({at, 0});
    if (Facing == SpriteFacing::Ground) corners[i].Position = node.ToWorld({at.x, 0, at.y});
  }
  list.AddQuad(corners);
}

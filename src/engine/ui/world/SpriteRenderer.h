#pragma once
#include "engine/core/ContentName.h"
#include "engine/render/components/Renderer.h"
#include "engine/ui/paint/Sprite.h"

/// Camera: upright to the viewer. Node: on the node's own plane of x and y. Ground: flat on the ground, its top towards
/// +z.
ENUM(SpriteFacing, Camera, Node, Ground)

/// A sprite in the world, 100 of its pixels a unit, its middle at the node. Without one it shows nothing.
class SpriteRenderer : public Renderer {
public:
  ::Color Color;  ///< Tints it.
  SpriteFacing Facing = SpriteFacing::Camera;
  bool FlipX = false, FlipY = false;
  int32_t Order = 0;  ///< Higher ones are drawn over others, whatever their distance.
  IconName Icon;      ///< A name of the icon set, for a sprite without a picture.
  FIELDS(Color, Facing, FlipX, FlipY, Order, Icon)

  const Ref<Sprite>& GetSprite() const { return _sprite; }
  void SetSprite(Ref<Sprite> sprite) { _sprite = std::move(sprite); }

  Bounds WorldBounds() const override;
  bool MakesNode() const override { return true; }

protected:
  void OnFieldsSet() override;
  void Collect(DrawList& list) override;

private:
  Ref<Sprite> _sprite;
  std::string _shownIcon;
};

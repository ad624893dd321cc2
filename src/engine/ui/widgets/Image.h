#pragma once
#include <string>

#include "engine/core/Asset.h"
#include "engine/core/ContentName.h"
#include "engine/core/Enum.h"
#include "engine/core/Palette.h"
#include "engine/ui/paint/Frame.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/widgets/Graphic.h"

ENUM(FillFrom, Left, Right, Bottom, Top, Clockwise, CounterClockwise)

/// A sprite, an icon of the icon set, or, without either, a frame: a rounded rectangle with outline, lip and shadow,
/// the ground of all panels, buttons and cells. Icons and frames take its colour, sprites are tinted by it.
class Image : public Graphic {
public:
  Image() : Graphic(true) {}

  /// Null: nothing shows.
  void SetSprite(Ref<Sprite> sprite);
  const Ref<Sprite>& GetSprite() const { return _sprite; }
  void SetIcon(std::string name);
  /// The icon that it shows, its own or that of its sprite; empty for pictures and frames.
  std::string Icon() const { return !_isSprite ? _icon : _sprite ? _sprite->Icon : ""; }
  /// It was given a sprite, and that was none.
  bool LacksSprite() const { return _isSprite && !_sprite; }

  /// The part that shows, 0 to 1: gauges and cool-downs.
  float FillAmount() const { return _fill; }
  void SetFillAmount(float amount) {
    if (amount != std::exchange(_fill, amount)) Redraw();
  }

  /// How far a button with this frame sinks.
  float Lip() const { return ShownFrame().value_or(Frame()).Lip; }
  /// What its left and right end need together to keep their shape: round corners, or the borders of a sliced sprite.
  float EndsWidth() const;

  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(_icon, _radius, _outline, _outlineColor, _edge, _rim, _light, _lip, _drop, _shadow, _fill, _fillFrom, _sprite,
         _isSprite)

protected:
  void OnFieldsSet() override;

private:
  /// Its own or that of its sprite; none for pictures and icons.
  std::optional<Frame> ShownFrame() const;

  IconName _icon;
  Corners _radius;
  float _outline = 0, _edge = 0, _rim = 0, _lip = 0, _drop = 0;
  Color _outlineColor = Palette::Plum;
  float _light = 0.35f, _shadow = 0.33f;  // strength of edge and rim, and of the shadow
  float _fill = 1;
  FillFrom _fillFrom = FillFrom::Left;
  Asset<Sprite> _sprite;
  bool _isSprite = false;
};

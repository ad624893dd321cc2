#include "engine/ui/widgets/Image.h"

#include "engine/ui/paint/Painter.h"

namespace {
const Color notUsable = Color::Hex(0xA9A0A8), plum = Color::Hex(0x2B1B33);
}

void Image::SetSprite(Ref<Sprite> sprite) {
  _sprite = std::move(sprite);
  _isSprite = true;
  Redraw();
}

void Image::SetIcon(std::string name) {
  _icon = std::move(name);
  _sprite = nullptr;
  _isSprite = false;
  Redraw();
}

void Image::OnFieldsSet() {
  if (_sprite) _isSprite = true;
  Graphic::OnFieldsSet();
}

void Image::Draw(Painter& painter, const Inherited& inherited) {
  if (_fill < 1) painter.SetPart({PaintPart::Kind(_fillFrom), _fill});
  Rect area = GetBox().Area();
  if (_isSprite) {
    if (_sprite) painter.DrawSprite(area, *_sprite, _color);
  } else if (!_icon.empty()) {
    painter.DrawIcon(area, _icon,
                     {.Fill = _color,
                      .Outline = _outline,
                      .OutlineColor = _outlineColor,
                      .Drop = _drop,
                      .Shadow = plum.WithAlpha(_shadow * _color.A)});
  } else {
    float sunk = _lip * inherited.Sunk;  // its lower edge stays while the face comes down
    area.Min.y += sunk;
    area.Size.y -= sunk;
    Color fill = inherited.Usable ? _color : notUsable.WithAlpha(_color.A);
    painter.DrawFrame(area, {.Fill = fill,
                             .Radii = _radius.Radii,
                             .Outline = _outline,
                             .OutlineColor = _outlineColor.WithAlpha(_outlineColor.A * _color.A),
                             .Edge = _edge,
                             .Rim = _rim,
                             .Light = {1, 1, 1, _light},
                             .Lip = _lip - sunk,
                             .Drop = _drop,
                             .Shadow = plum.WithAlpha(_shadow * _color.A)});
  }
  if (_fill < 1) painter.SetPart({});
}

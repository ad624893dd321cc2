/*
 * Draws a sprite, an icon or a frame, chosen anew at each draw. ShownFrame says whether a frame
 * shows, the image's own or that of its sprite, and Draw, Lip and EndsWidth go by its answer, so
 * that what is measured agrees with what is painted. The setters keep _sprite, _icon and _isSprite
 * in step.
 */
#include "engine/ui/widgets/Image.h"

#include "engine/ui/paint/Painter.h"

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
  // Fields fill _sprite without passing SetSprite, so the flag has to follow here.
  if (_sprite) _isSprite = true;
  Graphic::OnFieldsSet();
}

std::optional<Frame> Image::ShownFrame() const {
  if (_isSprite) {
    auto frame = _sprite ? _sprite->Shape : std::nullopt;
    // The frame is a copy, so the tint never reaches the shared sprite.
    if (frame) frame->Fill = frame->Fill * _color;
    return frame;
  }
  if (!_icon.empty()) return {};
  return Frame{.Fill = _color,
               .Radii = _radius.Radii,
               .Outline = _outline,
               .OutlineColor = _outlineColor,
               .Edge = _edge,
               .Rim = _rim,
               .Light = {1, 1, 1, _light},
               .Lip = _lip,
               .Drop = _drop,
               .Shadow = Palette::Plum.WithAlpha(_shadow)};
}

float Image::EndsWidth() const {
  // Radii may be far larger than the box: two of 10000 in a box 80 high need 80.
  if (auto frame = ShownFrame()) return std::min(frame->Radii.x + frame->Radii.y, GetBox().Size().y);
  return _isSprite && _sprite ? _sprite->Border.x + _sprite->Border.z : 0;
}

void Image::Draw(Painter& painter, const Inherited& inherited) {
  if (_fill < 1) painter.SetPart({PaintPart::Kind(_fillFrom), _fill});
  Rect area = GetBox().Area();
  if (auto frame = ShownFrame()) {
    // With a lip of 10 and Sunk at 0.5, the top comes down by 5, and height and lip each lose 5.
    float sunk = frame->Lip * inherited.Sunk;  // its lower edge stays while the face comes down
    area.Min.y += sunk;
    area.Size.y -= sunk;
    frame->Lip -= sunk;
    if (!inherited.Usable) frame->Fill = Palette::Unusable.WithAlpha(_color.A);
    frame->OutlineColor.A *= _color.A;
    frame->Shadow.A *= _color.A;
    painter.DrawFrame(area, *frame);
  } else if (_isSprite) {
    if (_sprite) painter.DrawSprite(area, *_sprite, _color);
  } else {
    painter.DrawIcon(area, _icon,
                     {.Fill = _color,
                      .Outline = _outline,
                      .OutlineColor = _outlineColor,
                      .Drop = _drop,
                      .Shadow = Palette::Plum.WithAlpha(_shadow * _color.A)});
  }
  // The part would otherwise also cut what is drawn next.
  if (_fill < 1) painter.SetPart({});
}

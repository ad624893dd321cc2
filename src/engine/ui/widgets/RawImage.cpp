/*
 * Draws a texture over the whole box, tinted by its colour. The texture comes from the _picture
 * field or from SetTexture, whichever was applied last.
 */
#include "engine/ui/widgets/RawImage.h"

#include "engine/ui/paint/Painter.h"

void RawImage::SetTexture(std::shared_ptr<const Texture> texture, bool premultiplied) {
  // Otherwise a later OnFieldsSet would put the field's picture back.
  _picture = nullptr;
  _texture = std::move(texture);
  _premultiplied = premultiplied;
  Redraw();
}

void RawImage::SetValues(MaterialValues values) {
  _values = std::move(values);
  Redraw();
}

void RawImage::OnFieldsSet() {
  if (_picture) _texture = Share(_picture);
  Graphic::OnFieldsSet();
}

void RawImage::Draw(Painter& painter, const Inherited&) {
  if (!_texture) return;
  // A colour alpha of 0.5 with an intensity of 0.5 draws at 0.25.
  const float alpha = _color.A * std::clamp(_values.Float("_FogIntensity", 1), 0.0f, 1.0f);
  painter.DrawPicture(GetBox().Area(), *_texture, _color.WithAlpha(alpha), _premultiplied);
}

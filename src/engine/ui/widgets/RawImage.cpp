#include "engine/ui/widgets/RawImage.h"

#include "engine/ui/paint/Painter.h"

void RawImage::SetTexture(std::shared_ptr<const Texture> texture, bool premultiplied) {
  _texture = std::move(texture);
  _premultiplied = premultiplied;
  Redraw();
}

void RawImage::Draw(Painter& painter, const Inherited&) {
  if (_texture) painter.DrawPicture(GetBox().Area(), *_texture, _color, _premultiplied, _uv);
}

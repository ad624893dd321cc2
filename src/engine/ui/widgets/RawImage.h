#pragma once
#include <memory>

#include "engine/ui/widgets/Graphic.h"

class Texture;

/// Any texture: a screenshot, a 3D view. Without one nothing shows.
class RawImage : public Graphic {
public:
  RawImage() : Graphic(true) {}

  /// Pictures of render targets are premultiplied.
  void SetTexture(std::shared_ptr<const Texture> texture, bool premultiplied = false);
  const std::shared_ptr<const Texture>& GetTexture() const { return _texture; }
  /// The part of the texture that shows; all of it at first.
  void SetPart(Rect uv) {
    _uv = uv;
    Redraw();
  }

  void Draw(Painter& painter, const Inherited& inherited) override;

private:
  std::shared_ptr<const Texture> _texture;
  Rect _uv{{0, 0}, {1, 1}};
  bool _premultiplied = false;
};

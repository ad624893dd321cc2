#pragma once
#include <memory>

#include "engine/core/Asset.h"
#include "engine/render/gpu/Texture.h"
#include "engine/render/world/MaterialValues.h"
#include "engine/ui/widgets/Graphic.h"

/// Any texture: a screenshot, a 3D view, a `picture` of the content folder. Without one nothing shows.
class RawImage : public Graphic {
public:
  RawImage() : Graphic(true) {}

  /// Pictures of render targets are premultiplied.
  void SetTexture(std::shared_ptr<const Texture> texture, bool premultiplied = false);
  const std::shared_ptr<const Texture>& GetTexture() const { return _texture; }

  /// As those of a renderer. It knows `_FogIntensity`: how much of the picture shows, 0 to 1, beside its alpha.
  const MaterialValues& Values() const { return _values; }
  void SetValues(MaterialValues values);

  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(_picture)

protected:
  void OnFieldsSet() override;

private:
  Asset<Texture> _picture;
  std::shared_ptr<const Texture> _texture;
  MaterialValues _values;
  bool _premultiplied = false;
};

#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Vector.h"
#include "engine/ui/paint/Frame.h"

class Texture;

/// A picture that interface elements show: a piece of a texture, an icon of the icon set with its colours, or a frame.
/// Shared by all that show it.
class Sprite : public Object {
public:
  static constexpr float PixelsPerUnit = 100;  ///< Of the world; on the interface a pixel is a unit.

  /// All of a texture; its middle is its pivot.
  Sprite(std::string name, std::shared_ptr<const Texture> picture, Vec4 border = Vec4(0));
  Sprite(std::string name, std::shared_ptr<const Texture> picture, Rect pixels, Vec4 border = Vec4(0));
  Sprite(std::string name, std::string icon, Ink ink);
  Sprite(std::string name, Frame shape);

  /// For fields of prefabs, `Asset<Sprite>`: one of an atlas, "SpriteAtlas/ItemIcon/coin", or a whole PNG by its path
  /// without ending. Null where there is none.
  static Ref<Sprite> Load(const std::string& path);
  const std::string& Path() const { return _path; }  ///< Empty for one that came otherwise.

  const std::string Name;
  const std::shared_ptr<const Texture> Picture;  ///< Null for an icon or a frame.
  const Rect Pixels;                             ///< Of the texture, from its lower left corner.
  const Vec4 Border{0, 0, 0, 0};  ///< Left, lower, right, upper: pixels that keep their size when sliced.
  const std::string Icon;
  const Ink Look;
  const std::optional<Frame> Shape;  ///< Of a frame, which fits any box. Only images show it.

  Vec2 WorldSize() const { return Pixels.Size / PixelsPerUnit; }
  bool IsSliced() const { return Border != Vec4(0); }

private:
  std::string _path;
};

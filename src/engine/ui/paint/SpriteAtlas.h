#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/ui/paint/Sprite.h"

/// Sprites by name, as one file describes them:
///
///   <Atlas picture="ItemIcon">
///     <Sprite name="coin" area="0 0 128 128" border="8 8 8 8"/>
///     <AnyIcon outline="5" outlineColor="#2B1B33"/>
///     <Icon name="sword" icon="broadsword" color="#FFFFFF"/>
///     <FrameLook radius="28" outline="6" edge="6" lip="12" drop="6"/>
///     <Frame name="yes" color="#5FBF45"/>
///   </Atlas>
///
/// An area is left, lower, width, height; a border left, lower, right, upper.
/// With `AnyIcon` the atlas has every icon of the icon set under the icon's own name, looking like that, and the icons
/// behind it need to tell only what differs. `FrameLook` does the latter for the frames behind it.
/// The picture, a PNG, lies beside the file. A sprite that can't be read is reported with file and line and left out.
class SpriteAtlas : public Object {
public:
  /// By its path below the content folder without ".xml"; null where there is no such file. As long as somebody holds
  /// it, it is read once.
  static Ref<SpriteAtlas> Load(const std::string& path);
  /// From a text in memory; `path`, with its ending, is for messages and for finding the picture.
  static Ref<SpriteAtlas> Read(std::string_view xml, const std::string& path);

  void Add(Ref<Sprite> sprite);
  /// Null where there is none. A name that the icon set lacks gives a sprite that shows nothing.
  Ref<Sprite> Find(std::string_view name) const;
  /// Those that it lists, in their order.
  const std::vector<Ref<Sprite>>& All() const { return _listed; }

private:
  mutable std::unordered_map<std::string, Ref<Sprite>> _sprites;  // those of `_anyIcon` come with the first question
  std::vector<Ref<Sprite>> _listed;
  std::optional<Ink> _anyIcon;
};

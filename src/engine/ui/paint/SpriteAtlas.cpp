/*
 * Turns an XML description into sprites that are found by name. Load() asks its cache first and
 * hands the text of an unknown file to Read(), which goes through the elements from top to bottom.
 * What an element leaves out comes from the defaults read so far, so their order in the file
 * matters. An element that fails is reported and the rest is still read. Find() can add icons
 * later, when they are first asked for.
 */
#include "engine/ui/paint/SpriteAtlas.h"

#include <charconv>
#include <pugixml.hpp>

#include "engine/core/Handle.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/render/gpu/Texture.h"
#include "engine/ui/BoxFields.h"

namespace {
/// Reads "1 2 3 4"; false where it isn't four numbers.
bool ReadFour(std::string_view text, Vec4& value) {
  for (int i = 0; i < 4; ++i) {
    // from_chars doesn't skip spaces itself. Where only spaces are left, the whole rest goes and
    // the number fails, as the fourth of "1 2 3" does.
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value[i]);
    if (error != std::errc()) return false;
    text.remove_prefix(size_t(end - text.data()));
  }
  // Only spaces may follow, so "1 2 3 4 5" is refused.
  return text.find_first_not_of(' ') == text.npos;
}

bool ReadColor(pugi::xml_attribute attribute, Color& value) {
  auto color = Color::Parse(attribute.value());
  if (color) value = *color;
  // A colour that isn't given is no failure and leaves the value as it was; one that is given must
  // be readable.
  return color || !attribute;
}

Ref<Sprite> ReadPicture(pugi::xml_node node, const std::shared_ptr<const Texture>& picture) {
  Vec4 area, border(0);
  auto borders = node.attribute("border");
  // A border may be missing and is then zero, but one that is there must hold four numbers.
  if (!picture || !ReadFour(node.attribute("area").value(), area) || (borders && !ReadFour(borders.value(), border))) {
    return nullptr;
  }
  return New<Sprite>(node.attribute("name").value(), picture, Rect{{area.x, area.y}, {area.z, area.w}}, border);
}

bool ReadInk(pugi::xml_node node, Ink& ink) {
  ink.Outline = node.attribute("outline").as_float(ink.Outline);
  return ReadColor(node.attribute("color"), ink.Fill) && ReadColor(node.attribute("outlineColor"), ink.OutlineColor);
}

/// It looks as the atlas tells for any icon, but for what it says itself.
Ref<Sprite> ReadIcon(pugi::xml_node node, Ink ink) {
  // The ink is a copy of the atlas's, so what one icon changes doesn't reach the next.
  auto icon = node.attribute("icon") ? node.attribute("icon") : node.attribute("name");
  if (!ReadInk(node, ink)) return nullptr;
  return New<Sprite>(node.attribute("name").value(), std::string(icon.value()), ink);
}

bool ReadLook(pugi::xml_node node, Frame& frame) {
  // A missing attribute keeps the width that the frame came with, which is how the defaults get
  // through.
  for (auto [name, width] : {std::pair{"outline", &frame.Outline},
                             {"edge", &frame.Edge},
                             {"rim", &frame.Rim},
                             {"lip", &frame.Lip},
                             {"drop", &frame.Drop}}) {
    *width = node.attribute(name).as_float(*width);
  }
  if (auto radius = node.attribute("radius")) {
    auto corners = Corners::Parse(radius.value());
    if (!corners) return false;
    frame.Radii = corners->Radii;
  }
  return ReadColor(node.attribute("color"), frame.Fill) &&
         ReadColor(node.attribute("outlineColor"), frame.OutlineColor);
}

Ref<Sprite> ReadFrame(pugi::xml_node node, Frame frame) {
  return ReadLook(node, frame) ? New<Sprite>(node.attribute("name").value(), frame) : nullptr;
}
}  // namespace

Ref<SpriteAtlas> SpriteAtlas::Load(const std::string& path) {
  static ContentCache<Ref<SpriteAtlas>> known;
  // An empty entry counts as unknown, so a file that wasn't found is looked for again at the next
  // call.
  if (auto& atlas = known.Entries()[path]) return atlas;
  auto text = Content::Read(path + ".xml");
  if (!text) return nullptr;
  auto atlas = Read(*text, path + ".xml");
  known.Entries()[path] = atlas;
  return atlas;
}

Ref<SpriteAtlas> SpriteAtlas::Read(std::string_view xml, const std::string& path) {
  auto report = [&](ptrdiff_t offset, const std::string& what) {
    // The line is one more than the line breaks before the offset: after two of them it is 3.
    // Offsets outside the text are moved to its nearer end.
    auto line =
        1 + std::count(xml.begin(), xml.begin() + std::clamp<ptrdiff_t>(offset, 0, ptrdiff_t(xml.size())), '\n');
    LogError(path + ":" + std::to_string(line) + ": " + what);
  };
  auto atlas = New<SpriteAtlas>();
  pugi::xml_document document;
  auto result = document.load_buffer(xml.data(), xml.size());
  if (!result) report(result.offset, result.description());  // what stands before the fault is read

  pugi::xml_node root = document.child("Atlas");
  std::shared_ptr<const Texture> picture;
  if (auto file = root.attribute("picture")) {
    // "UI/Icons.xml" with the picture "Coins" gives "UI/Coins"; a path without a slash gives just
    // "Coins".
    const std::string name = path.substr(0, path.rfind('/') + 1) + file.value();
    if (auto texture = Texture::Load(name))
      picture = Share(texture);
    else
      LogError(name + ".png: there is no such picture");
  }
  Frame look;
  for (pugi::xml_node node : root.children()) {
    std::string_view kind = node.name();
    // Each AnyIcon starts from a fresh ink, while a further FrameLook changes only what it names
    // in the look so far. If either can't be read, it goes on to the report below.
    if (kind == "AnyIcon" && ReadInk(node, atlas->_anyIcon.emplace())) continue;
    if (kind == "FrameLook" && ReadLook(node, look)) continue;
    Ref<Sprite> sprite = kind == "Sprite"  ? ReadPicture(node, picture)
                         : kind == "Icon"  ? ReadIcon(node, atlas->_anyIcon.value_or(Ink()))
                         : kind == "Frame" ? ReadFrame(node, look)
                                           : nullptr;
    if (sprite && !sprite->Name.empty()) {
      atlas->Add(sprite);
    } else {
      report(node.offset_debug(), "<" + std::string(kind) + " name=\"" + node.attribute("name").value() +
                                      "\"> is no sprite: its picture, area, border or colour can't be read");
    }
  }
  return atlas;
}

void SpriteAtlas::Add(Ref<Sprite> sprite) {
  // Of two sprites with one name Find() gives the later, while All() lists both.
  _sprites[sprite->Name] = sprite;
  _listed.push_back(sprite);
}

Ref<Sprite> SpriteAtlas::Find(std::string_view name) const {
  auto found = _sprites.find(std::string(name));
  if (found != _sprites.end()) return found->second;
  if (!_anyIcon || name.empty()) return nullptr;
  // The new icon is kept, so the same name gives the same sprite from then on. It isn't listed in
  // All(), and the map changes although the method is const.
  return _sprites[std::string(name)] = New<Sprite>(std::string(name), std::string(name), *_anyIcon);
}

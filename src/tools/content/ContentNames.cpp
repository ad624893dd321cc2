/*
 * Gathers the names that tables may refer to, by kind. The constructor walks the content folders,
 * where a file's path without its ending becomes a name, and reads the sprite atlases, whose
 * entries become "atlas/sprite". `Exists` looks in these sets and, for atlases that hold any icon,
 * in the icon set.
 */
#include "tools/content/ContentNames.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>

#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "tools/content/Problems.h"

ContentNames::ContentNames(const std::string& content, Problems& problems) {
  AddFiles("Prefab", content + "/Prefab", {".xml"});
  AddFiles("Scene", content + "/Scene", {".xml"});
  AddFiles("Tree", content + "/BehaviourTree", {".xml"});
  AddFiles("Animator", content + "/Animator", {".xml"});
  AddFiles("Sound", content + "/Sound", {".ogg", ".wav"});
  // Pictures are searched in the whole content folder, so their names begin with the subfolder.
  AddFiles("Picture", content, {".png"});
  std::error_code missing;
  for (auto& entry : std::filesystem::directory_iterator(content + "/SpriteAtlas", missing)) {
    if (entry.path().extension() == ".xml") AddAtlas(entry.path(), problems);
  }
}

void ContentNames::AddFiles(const std::string& kind, const std::string& folder,
                            std::initializer_list<const char*> endings) {
  // A folder that doesn't exist just gives no names.
  std::error_code missing;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
    std::filesystem::path path = entry.path().lexically_relative(folder);
    bool isMeant = std::ranges::any_of(endings, [&](const char* ending) { return path.extension() == ending; });
    // "Prefab/Shop/Button.xml" becomes "Shop/Button" of the kind "Prefab".
    if (isMeant) Add(kind, path.replace_extension().generic_string());
  }
}

void ContentNames::AddAtlas(const std::filesystem::path& path, Problems& problems) {
  // An unreadable file counts as empty text, which the parser then refuses, so it is reported as
  // well.
  const std::string atlas = path.stem(), xml = Files::Read(path).value_or("");
  auto report = [&](ptrdiff_t offset, const std::string& what) {
    // The parser gives offsets in the text; the line is one more than the line breaks before that.
    auto line = 1 + std::ranges::count(std::string_view(xml).substr(0, size_t(offset)), '\n');
    problems.Add("SpriteAtlas/" + atlas + ".xml", int32_t(line), what);
  };
  pugi::xml_document document;
  if (auto result = document.load_buffer(xml.data(), xml.size()); !result) report(result.offset, result.description());

  for (auto sprite : document.document_element().children()) {
    const std::string_view kind = sprite.name();
    const char* name = sprite.attribute("name").value();
    // Without an "icon" attribute the sprite's own name is the icon's.
    const std::string icon = sprite.attribute("icon").as_string(name);
    if (kind == "AnyIcon") _iconAtlases.insert(atlas);
    if (kind == "Icon" && _icons.Find(icon) < 0) report(sprite.offset_debug(), "the icon set has no " + icon);
    Add("Sprite", atlas + "/" + name);
  }
}

bool ContentNames::Exists(const std::string& kind, const std::string& name) const {
  auto names = _names.find(kind);
  if (names != _names.end() && names->second.contains(name)) return true;
  size_t slash = name.find('/');
  // "ItemIcon/coin" exists if ItemIcon has any icon and the set has "coin". Without a slash both
  // parts are the whole name, since `npos + 1` is 0.
  return kind == "Sprite" && _iconAtlases.contains(name.substr(0, slash)) && _icons.Find(name.substr(slash + 1)) >= 0;
}

/*
 * Loads a table's entries under the names that its file gives them, and answers a file that isn't
 * there with a logged line and a null map, so that the table's next `Get` tries again.
 */
#include "framework/ui/tables/TableFiles.h"

#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/data/DataError.h"
#include "engine/data/Json.h"
#include "engine/ui/paint/SpriteAtlas.h"

namespace {
void ReportMissing(const std::string& path) { LogError(path + ": there is no such file"); }
}  // namespace

Map<std::string, Color> TableFiles::ReadColors(std::string_view table) {
  std::string path = "ColorTable/" + std::string(table) + ".json";
  auto text = Content::Read(path);
  if (!text) return ReportMissing(path), nullptr;
  try {
    return Json::Read<Map<std::string, Color>>(*text);
  } catch (const DataError& error) {
    LogError(path + ": " + error.what());
    return nullptr;
  }
}

Map<std::string, Ref<Sprite>> TableFiles::ReadSprites(std::string_view table) {
  // The atlas is asked for without an ending; only the report adds ".xml".
  std::string path = "SpriteTable/" + std::string(table);
  auto atlas = SpriteAtlas::Load(path);
  if (!atlas) return ReportMissing(path + ".xml"), nullptr;
  Map<std::string, Ref<Sprite>> sprites;
  for (auto& sprite : atlas->All()) sprites.Set(sprite->Name, sprite);
  return sprites;
}

/*
 * Finds icons by name in one large JSON file and turns their SVG paths into distance fields. The
 * first Find scans the file and notes for each icon the byte offset at which its body begins; that
 * offset is the icon's number. MakeField opens the file again, seeks there and reads on to the
 * path, so the text itself needn't stay in memory.
 */
#include "engine/ui/paint/Icons.h"

#include <fstream>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/ui/text/DistanceField.h"
#include "engine/ui/text/Outline.h"
#include "engine/ui/text/PackageFiles.h"

namespace {
constexpr std::string_view file = ".packages/node_modules/@iconify-json/game-icons/icons.json";
constexpr float pictureSize = 512;

/// The next JSON string from `at` on, which moves behind it; counts the braces on the way. Names and paths hold no
/// escapes but \", which is kept as it stands.
std::string_view NextString(std::string_view json, size_t& at, int& depth) {
  for (; at < json.size() && json[at] != '"'; ++at) depth += (json[at] == '{') - (json[at] == '}');
  size_t first = ++at;
  // A quote behind a backslash belongs to the string, so the search goes on; where no quote is
  // left, at ends up behind the text and the caller's loop stops.
  do {
    at = std::min(json.find('"', at), json.size()) + 1;
  } while (at < json.size() && json[at - 2] == '\\');
  return first < json.size() ? json.substr(first, at - 1 - first) : std::string_view();
}
}  // namespace

void Icons::ReadNames() {
  _read = true;
  _path = FindPackageFile(file);
  std::ifstream in(_path, std::ios::binary);
  if (_path.empty() || !in) return LogError("Icon file not found: " + std::string(file));
  std::string json(size_t(std::max<std::streamoff>(0, in.seekg(0, std::ios::end).tellg())), 0);
  in.seekg(0).read(json.data(), std::streamsize(json.size()));

  // { "icons": { NAME: { "body": "…" } }, "aliases": { NAME: { "parent": NAME } } }
  std::string_view name;
  int depth = 0;
  for (size_t at = 0; at < json.size();) {
    std::string_view text = NextString(json, at, depth);
    if (depth == 2) name = text;
    if (depth != 3) continue;
    std::string_view value = NextString(json, at, depth);
    if (text == "body") _places.emplace(name, int(value.data() - json.data()));
    if (text == "parent") {
      // An alias gets its parent's offset, and only if the parent was read before it.
      if (auto parent = _places.find(value); parent != _places.end()) _places.emplace(name, int(parent->second));
    }
  }
}

int Icons::Find(std::string_view name) {
  if (!_read) ReadNames();
  auto found = _places.find(name);
  return found == _places.end() ? -1 : found->second;
}

DistanceField Icons::MakeField(int icon) {
  std::ifstream in(_path, std::ios::binary);
  in.seekg(icon);
  std::string body;
  // Quotes inside the body have a backslash before them, so a piece without one at its end closes
  // the body; with no d attribute found by then the field is empty.
  while (std::getline(in, body, '"') && body.ends_with('\\')) {
    if (!body.ends_with(" d=\\")) continue;
    std::getline(in, body, '"');
    if (body.ends_with('\\')) body.pop_back();
    Outline outline;
    if (!outline.AddSvg(body, Texels / pictureSize, pictureSize)) LogWarning("Icon with a broken path: " + body);
    return DistanceField::Make(outline);
  }
  return {};
}

/*
 * Reads and parses prefab files, and finds their paths by name. Read caches each parsed file
 * together with its text, which LineOf needs to turn an element's offset into a line. FindByName
 * builds an index of the built-in files at the first search for a bare name and asks the bundles
 * only where the index has no match.
 */
#include "engine/scene/PrefabFiles.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Content.h"

namespace {
ContentCache<std::shared_ptr<const PrefabFile>> cache;
std::map<std::string, std::vector<std::string>, std::less<>> builtIn;  // paths by name

std::string PathOf(const std::string& file) { return file.substr(0, file.rfind('.')); }

void FindParameters(PrefabFile& file) {
  if (auto defaults = file.Xml.document_element().child("Defaults")) {
    for (auto attribute : defaults.attributes()) file.Defaults[attribute.name()] = attribute.value();
  }
}
}  // namespace

int PrefabFile::LineOf(pugi::xml_node element) const {
  auto offset = std::clamp<ptrdiff_t>(element.offset_debug(), 0, ptrdiff_t(Text.size()));
  return 1 + int(std::count(Text.begin(), Text.begin() + offset, '\n'));
}

std::shared_ptr<const PrefabFile> PrefabFiles::Read(const std::string& path) {
  auto& files = cache.Entries();
  if (auto known = files.find(path); known != files.end()) return known->second;
  auto text = Content::Read(path + ".xml");
  if (!text) {
    LogError(path + ".xml: there is no such file");
    return nullptr;
  }
  auto file = std::make_shared<PrefabFile>();
  file->Path = path + ".xml";
  file->Text = std::move(*text);
  // load_buffer parses a copy, so Text stays as it was read and offsets into it hold.
  auto result = file->Xml.load_buffer(file->Text.data(), file->Text.size());
  if (!result) {
    auto line = 1 + std::count(file->Text.begin(),
                               file->Text.begin() + std::min<size_t>(result.offset, file->Text.size()), '\n');
    LogError(file->Path + ":" + std::to_string(line) + ": " + result.description());
    return nullptr;
  }
  FindParameters(*file);
  return files[path] = file;
}

std::vector<std::string> PrefabFiles::FindByName(std::string_view name) {
  // A name with a slash is a path below Prefab: "Monster/Goblin" becomes "Prefab/Monster/Goblin".
  if (std::string path = "Prefab/" + std::string(name); name.contains('/')) {
    return Exists(path) ? std::vector{path} : std::vector<std::string>();
  }
  if (builtIn.empty()) {
    for (auto& file : Content::ListBuiltIn("Prefab")) {
      const std::string path = PathOf(file);
      // Files of one name in different folders share an entry, so the caller sees that the name is
      // ambiguous.
      if (file.ends_with(".xml")) builtIn[path.substr(path.rfind('/') + 1)].push_back(path);
    }
  }
  if (auto found = builtIn.find(name); found != builtIn.end()) return found->second;
  std::string path = PathOf(Content::FindInBundles("Prefab", std::string(name) + ".xml"));
  return path.empty() ? std::vector<std::string>() : std::vector{path};
}

bool PrefabFiles::Exists(const std::string& path) {
  return cache.Entries().contains(path) || Content::Exists(path + ".xml");
}

void PrefabFiles::Clear() {
  cache.Clear();
  builtIn.clear();
}

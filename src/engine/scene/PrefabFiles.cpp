#include "engine/scene/PrefabFiles.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Content.h"

namespace {
ContentCache<std::shared_ptr<const PrefabFile>> cache;
std::map<std::string, std::string, std::less<>> builtIn;  // paths by name

std::string PathOf(const std::string& file) { return file.substr(0, file.rfind('.')); }

/// Every "$name" in the text is a parameter.
void FindParameters(PrefabFile& file) {
  for (size_t at = file.Text.find('$'); at != std::string::npos; at = file.Text.find('$', at + 1)) {
    size_t end = at + 1;
    while (end < file.Text.size() && std::isalnum(static_cast<unsigned char>(file.Text[end]))) ++end;
    if (end > at + 1) file.Defaults.emplace(file.Text.substr(at + 1, end - at - 1), "");
  }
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

std::string PrefabFiles::FindByName(std::string_view name) {
  if (builtIn.empty()) {
    for (auto& file : Content::ListBuiltIn("Prefab")) {
      if (!file.ends_with(".xml")) continue;
      const std::string path = PathOf(file);
      auto [known, isNew] = builtIn.emplace(path.substr(path.rfind('/') + 1), path);
      if (!isNew) LogError(path + ".xml: another prefab has the same name: " + known->second + ".xml");
    }
  }
  if (auto found = builtIn.find(name); found != builtIn.end()) return found->second;
  return PathOf(Content::FindInBundles("Prefab", std::string(name) + ".xml"));
}

bool PrefabFiles::Exists(const std::string& path) {
  return cache.Entries().contains(path) || Content::Exists(path + ".xml");
}

void PrefabFiles::Clear() {
  cache.Clear();
  builtIn.clear();
}

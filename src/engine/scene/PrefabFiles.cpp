#include "engine/scene/PrefabFiles.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/data/Files.h"

namespace {
struct Cache {
  std::map<std::string, std::shared_ptr<const PrefabFile>> files;
  std::map<std::string, std::string, std::less<>> pathsByName;
};
Cache cache;

std::string FullPath(const std::string& path) { return Files::PackageFolder() + "/" + path + ".xml"; }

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
  if (auto known = cache.files.find(path); known != cache.files.end()) return known->second;
  auto text = Files::Read(FullPath(path));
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
  return cache.files[path] = file;
}

std::string PrefabFiles::FindByName(std::string_view name) {
  if (cache.pathsByName.empty()) {
    std::error_code missing;
    std::filesystem::path root = Files::PackageFolder();
    for (auto& entry : std::filesystem::recursive_directory_iterator(root / "prefabs", missing)) {
      if (entry.path().extension() != ".xml") continue;
      std::string path = entry.path().lexically_relative(root).replace_extension().generic_string();
      auto [known, isNew] = cache.pathsByName.emplace(entry.path().stem().string(), path);
      if (!isNew) LogError(path + ".xml: another prefab has the same name: " + known->second + ".xml");
    }
  }
  auto found = cache.pathsByName.find(name);
  return found == cache.pathsByName.end() ? "" : found->second;
}

bool PrefabFiles::Exists(const std::string& path) {
  return cache.files.contains(path) || Files::Exists(FullPath(path));
}

void PrefabFiles::Clear() { cache = {}; }

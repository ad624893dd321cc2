#include "engine/data/Content.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/data/ContentBundle.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"

namespace {
std::vector<ContentBundle*>& OpenBundles() {
  static std::vector<ContentBundle*> bundles;
  return bundles;
}
int32_t generation = 0;

std::string BuiltInPath(const std::string& path) { return Files::PackageFolder() + "/" + path; }

const std::string* FindInBundles(const std::string& path) {
  for (auto* bundle : OpenBundles()) {
    if (auto* content = bundle->GetFiles().Find(path)) return content;
  }
  return nullptr;
}
}  // namespace

bool Content::IsInside(std::string_view path) {
  if (path.empty() || path.front() == '/') return false;
  while (!path.empty()) {
    size_t end = std::min(path.find('/'), path.size());
    if (path.substr(0, end) == "..") return false;
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return true;
}

std::optional<std::string> Content::Read(const std::string& path) {
  if (!IsInside(path)) return {};
  if (auto content = Files::Read(BuiltInPath(path))) return content;
  auto* content = ::FindInBundles(path);
  return content ? std::optional(*content) : std::nullopt;
}

bool Content::Exists(const std::string& path) { return IsBuiltIn(path) || ::FindInBundles(path); }

bool Content::IsBuiltIn(const std::string& path) { return IsInside(path) && Files::Exists(BuiltInPath(path)); }

std::vector<std::string> Content::ListBuiltIn(const std::string& folder) {
  std::vector<std::string> paths;
  std::error_code missing;
  const std::filesystem::path root = Files::PackageFolder();
  for (auto& entry : std::filesystem::recursive_directory_iterator(root / folder, missing)) {
    if (entry.is_regular_file(missing)) paths.push_back(entry.path().lexically_relative(root).generic_string());
  }
  return paths;
}

std::string Content::FindInBundles(std::string_view folder, std::string_view fileName) {
  const std::string start = std::string(folder) + "/", end = "/" + std::string(fileName);
  for (auto* bundle : OpenBundles()) {
    for (auto& [path, content] : bundle->GetFiles()) {
      if (path.starts_with(start) && path.ends_with(end)) return path;
    }
  }
  return "";
}

int32_t Content::Generation() { return generation; }

// ---- Bundles

Ref<ContentBundle> ContentBundle::Open(const std::string& path) {
  auto bytes = ::Files::Read(path);
  if (!bytes) {
    LogError(path + ": there is no such bundle");
    return nullptr;
  }
  try {
    auto files = MessagePack::Read<Files>(*bytes);
    if (!files) throw DataError("holds nothing");
    for (auto& [name, content] : files) {
      if (Content::IsInside(name)) continue;
      LogError(path + ": \"" + name + "\" lies outside the content folder");
      files.Remove(name);
    }
    return New<ContentBundle>(files);
  } catch (const DataError& error) {
    LogError(path + ": " + error.what());
    return nullptr;
  }
}

ContentBundle::ContentBundle(Files files) : _files(std::move(files)) { OpenBundles().push_back(this); }

void ContentBundle::Close() {
  if (std::erase(OpenBundles(), this) > 0) ++generation;
}

std::string ContentBundle::Pack(const Files& files) { return MessagePack::Write(files); }

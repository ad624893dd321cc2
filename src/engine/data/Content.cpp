/*
 * Finds content by relative path, first in the package folder, then in the open bundles in the
 * order of their opening. A bundle is one string: a MessagePack table of names and sizes, then the
 * contents back to back in the table's order. The constructor checks the sizes, keeps views into
 * that string and enters the bundle in the shared list; Close takes it out.
 */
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
  // Bare pointers keep no bundle alive, so one must leave the list before it is destroyed.
  static std::vector<ContentBundle*> bundles;
  return bundles;
}
// Rises when a bundle leaves the list, not when one is opened.
int32_t generation = 0;

std::string BuiltInPath(const std::string& path) { return Files::PackageFolder() + "/" + path; }

const std::string_view* FindInBundles(const std::string& path) {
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
    // Only a whole part counts: "a/../b" is refused, "a/..b" passes.
    if (path.substr(0, end) == "..") return false;
    // The last part has no slash behind it, so the cut is held to what is left.
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return true;
}

std::optional<std::string> Content::Read(const std::string& path) {
  if (!IsInside(path)) return {};
  if (auto content = Files::Read(BuiltInPath(path))) return content;
  auto* content = ::FindInBundles(path);
  return content ? std::optional(std::string(*content)) : std::nullopt;
}

bool Content::Exists(const std::string& path) { return IsBuiltIn(path) || ::FindInBundles(path); }

bool Content::IsBuiltIn(const std::string& path) { return IsInside(path) && Files::Exists(BuiltInPath(path)); }

std::vector<std::string> Content::ListBuiltIn(const std::string& folder) {
  std::vector<std::string> paths;
  std::error_code missing;
  const std::filesystem::path root = Files::PackageFolder();
  // With the error code, a folder that doesn't exist gives an empty list instead of an exception.
  for (auto& entry : std::filesystem::recursive_directory_iterator(root / folder, missing)) {
    if (entry.is_regular_file(missing)) paths.push_back(entry.path().lexically_relative(root).generic_string());
  }
  return paths;
}

std::string Content::FindInBundles(std::string_view folder, std::string_view fileName) {
  // The slashes keep "music" from matching "musical/x". One slash may serve both tests, so "a/b"
  // is found for "a" and "b".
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
    return New<ContentBundle>(std::move(*bytes));
  } catch (const DataError& error) {
    LogError(path + ": " + error.what());
    return nullptr;
  }
}

/// Returns where the first file begins.
size_t ContentBundle::ReadSizes(std::string_view bytes, Sizes& sizes) {
  sizes = MessagePack::Read<Sizes>(bytes);
  if (!sizes) throw DataError("it holds nothing");
  // Packing the table again tells how many bytes it took, which relies on Pack using the same
  // writer.
  const size_t start = MessagePack::Write(sizes).size();
  size_t end = start;
  for (auto& [name, size] : sizes) end += size;
  // A table of 20 bytes with files of 100 and 50 needs exactly 170.
  if (end != bytes.size()) throw DataError("it is cut or damaged");
  return start;
}

bool ContentBundle::IsIntact(std::string_view bytes) {
  try {
    Sizes sizes;
    return ReadSizes(bytes, sizes) > 0;
  } catch (const DataError&) {
    return false;
  }
}

ContentBundle::ContentBundle(std::string bytes) : _bytes(std::move(bytes)) {
  Sizes sizes;
  size_t start = ReadSizes(_bytes, sizes);
  for (auto& [name, size] : sizes) {
    if (Content::IsInside(name)) {
      // The view points into `_bytes`, which must stay unchanged as long as the files are used.
      _files.Set(name, std::string_view(_bytes).substr(start, size));
    } else {
      LogError("A bundle's file \"" + name + "\" lies outside the content folder");
    }
    // Skipped files count too, or the later ones would begin at the wrong byte.
    start += size;
  }
  OpenBundles().push_back(this);
}

void ContentBundle::Close() {
  // A second Close removes nothing and so leaves the generation as it is.
  if (std::erase(OpenBundles(), this) > 0) ++generation;
}

std::string ContentBundle::Pack(const Files& files) {
  Sizes sizes;
  for (auto& [name, content] : files) sizes.Set(name, uint32_t(content.size()));
  std::string bytes = MessagePack::Write(sizes);
  // Must go in the same order as the table, since a content is found only by adding up the sizes
  // before it.
  for (auto& [name, content] : files) bytes += content;
  return bytes;
}

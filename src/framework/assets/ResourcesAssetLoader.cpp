/*
 * Searches the built-in content for a path without its ending and remembers the file found for
 * each pair of kind and path.
 */
#include "framework/assets/ResourcesAssetLoader.h"

#include "engine/data/Content.h"

namespace {
std::string WithoutEnding(std::string path) {
  const size_t name = path.rfind('/') + 1, dot = path.rfind('.');  // no slash: 0
  // A dot in a folder's name begins no ending: in "v1.2/Hit" the dot is at 2 and the name at 5.
  if (dot == std::string::npos || dot < name || dot + 1 == path.size()) return path;
  const std::string ending = path.substr(dot);
  for (size_t at; (at = path.find(ending)) != std::string::npos;) path.erase(at, ending.size());
  return path;
}
}  // namespace

Task<Ref<Object>> ResourcesAssetLoader::FindAsync(std::string path, const AssetKind* kind) {
  std::string& file = _files[{kind, path}];
  // A miss leaves the entry empty, so the next request searches again.
  if (file.empty()) file = kind->Find(WithoutEnding(path), Content::IsBuiltIn);
  if (file.empty()) co_return nullptr;
  co_return co_await kind->LoadFileAsync(file);
}

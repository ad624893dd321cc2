#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Finds content files by their path below the content folder, ending included: first among those that the app was
/// delivered with, then in the open bundles, the oldest first. Whoever loads content asks here and never knows where a
/// file lies. Paths that would leave the folder find nothing.
namespace Content {
[[nodiscard]] std::optional<std::string> Read(const std::string& path);
bool Exists(const std::string& path);
/// Delivered with the app.
bool IsBuiltIn(const std::string& path);

/// The paths of all built-in files below a folder.
std::vector<std::string> ListBuiltIn(const std::string& folder);
/// The path of the first file of this name in any open bundle below a folder; empty where there is none.
std::string FindInBundles(std::string_view folder, std::string_view fileName);

/// Whether a path stays below the folder it starts from.
bool IsInside(std::string_view path);

/// Grows whenever a bundle closes: what was read before may be out of date.
int32_t Generation();
}  // namespace Content

/// What was made of content files, by path. Begins anew when a bundle has closed; those who hold something keep it.
template <class T>
class ContentCache {
public:
  std::map<std::string, T>& Entries() {
    if (_generation != Content::Generation()) Clear();
    return _entries;
  }
  void Clear() {
    auto old = std::exchange(_entries, {});
    _generation = Content::Generation();
  }

private:
  std::map<std::string, T> _entries;
  int32_t _generation = 0;
};

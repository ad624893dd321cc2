/*
 * Turns texts such as "a/b" into lists of keys and back, and joins, cuts and compares these lists;
 * what changes a path gives a new one.
 */
#include "services/data/DataPath.h"

#include <algorithm>

DataPath::DataPath(std::string_view text) {
  while (!text.empty()) {
    auto key = text.substr(0, text.find('/'));
    if (!key.empty()) _keys.emplace_back(key);
    // The last key has no "/" behind it, so the step is capped at what is left: "a/b" loses 2
    // characters, then 1.
    text.remove_prefix(std::min(key.size() + 1, text.size()));
  }
}

std::optional<DataPath> DataPath::Check(std::string_view text) {
  DataPath path(text);
  if (path.Size() > MostDepth || !std::ranges::all_of(path._keys, IsKey)) return {};
  return path;
}

bool DataPath::IsKey(std::string_view key) {
  constexpr std::string_view forbidden = ".$#[]/\x7f";
  // Taken as unsigned, the bytes of UTF-8 above 127 pass; as negative chars they would count as
  // below 32.
  return !key.empty() && key.size() <= MostKeySize &&
         std::ranges::none_of(key, [&](unsigned char c) { return c < 32 || forbidden.contains(char(c)); });
}

const std::string& DataPath::operator[](size_t index) const {
  static const std::string none;
  // `Last` of the root asks for index 0 - 1, which wraps to the largest number and so ends here
  // too.
  return index < _keys.size() ? _keys[index] : none;
}

DataPath DataPath::operator/(const DataPath& rest) const {
  DataPath path = *this;
  path._keys.insert(path._keys.end(), rest._keys.begin(), rest._keys.end());
  return path;
}

DataPath DataPath::Parent() const {
  DataPath path = *this;
  if (!IsRoot()) path._keys.pop_back();
  return path;
}

DataPath DataPath::After(size_t count) const {
  DataPath path;
  if (count < Size()) path._keys.assign(_keys.begin() + ptrdiff_t(count), _keys.end());
  return path;
}

bool DataPath::StartsWith(const DataPath& other) const {
  return Size() >= other.Size() && std::equal(other._keys.begin(), other._keys.end(), _keys.begin());
}

std::string DataPath::ToText() const {
  std::string text;
  for (auto& key : _keys) {
    if (!text.empty()) text += '/';
    text += key;
  }
  return text;
}

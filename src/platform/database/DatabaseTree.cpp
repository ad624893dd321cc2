/*
 * Reads, changes and compares JSON by paths. Paths are split into names, and each name leads one
 * level down, as a key in a map or as an index in a list. Writing turns lists on its way into maps
 * and prunes parents that end up empty. The order of keys and values defined here is what
 * snapshots sort by.
 */
#include "platform/database/DatabaseTree.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <span>

namespace {
// Takes a key as a number only in its plain form and within 32 bits. "12a" fails since it isn't
// read to its end. "-5" passes, as its first character other than '-' is also its first digit from
// 1 to 9.
std::optional<int32_t> ToIndex(std::string_view key) {
  int32_t number = 0;
  auto [end, error] = std::from_chars(key.begin(), key.end(), number);
  if (error != std::errc() || end != key.end()) return {};
  bool isPlain = key == "0" || key.find_first_not_of('-') == key.find_first_of("123456789");  // not "007" or "-0"
  return isPlain ? std::optional(number) : std::nullopt;
}

int Rank(const JsonValue& value) {
  if (value.IsNull()) return 0;
  if (auto* truth = value.As<bool>()) return *truth ? 2 : 1;
  if (value.As<int64_t>() || value.As<double>()) return 3;
  return value.As<std::string>() ? 4 : 5;
}

template <class T>
int Order(const T& a, const T& b) {
  return a < b ? -1 : b < a ? 1 : 0;
}

void Put(JsonValue& node, std::span<const std::string_view> names, JsonValue value) {
  if (names.empty()) {
    node = std::move(value);
    return;
  }
  // A list becomes a map first, so that any name can be put: [7, 8] turns into "0": 7 and "1": 8.
  if (node.As<JsonValue::List>()) node = DatabaseTree::TakeChildren(std::move(node));
  // Removing what isn't there ends here, before an entry is made for it.
  if (value.IsNull() && node[names[0]].IsNull()) return;
  JsonValue& child = node.Ensure(names[0]);
  Put(child, names.subspan(1), std::move(value));
  // Cleans up on the way back: if "b" was the only child of "a", removing "a/b" empties "a", and
  // the call one level up then removes "a" itself.
  if (child.IsNull()) node.Remove(names[0]);
  if (auto* members = node.As<JsonValue::Members>(); members && members->empty()) node = {};
}
}  // namespace

namespace DatabaseTree {

// The names are views into the path's text, which must outlive them.
std::vector<std::string_view> Split(std::string_view path) {
  std::vector<std::string_view> names;
  while (!path.empty()) {
    std::string_view name = path.substr(0, path.find('/'));
    if (!name.empty()) names.push_back(name);
    // The last name has no slash behind it, so one more than its length would be too much.
    path.remove_prefix(std::min(path.size(), name.size() + 1));
  }
  return names;
}

std::string Join(std::string_view path, std::string_view child) {
  std::string joined;
  for (std::string_view part : {path, child}) {
    for (std::string_view name : Split(part)) {
      if (!joined.empty()) joined += '/';
      joined += name;
    }
  }
  return joined;
}

bool Overlap(std::string_view path, std::string_view other) {
  if (path.size() > other.size()) std::swap(path, other);
  // With the shorter path first, it must end where a name of the other ends: "a/b" overlaps
  // "a/b/c" but not "a/bc". The empty root overlaps everything.
  return path.empty() || (other.starts_with(path) && (other.size() == path.size() || other[path.size()] == '/'));
}

bool IsKeyBefore(std::string_view key, std::string_view other) {
  auto number = ToIndex(key), otherNumber = ToIndex(other);
  if (number && otherNumber) return *number < *otherNumber;
  if (number || otherNumber) return bool(number);
  return key < other;
}

int Compare(const JsonValue& value, const JsonValue& other) {
  int rank = Rank(value);
  if (int order = Order(rank, Rank(other)); order != 0) return order;
  if (rank == 4) return Order(*value.As<std::string>(), *other.As<std::string>());
  // Two values of the same rank other than numbers and texts are equal here, even two different
  // maps.
  if (rank != 3) return 0;
  auto *whole = value.As<int64_t>(), *otherWhole = other.As<int64_t>();
  // Two whole numbers are compared as such, which keeps large ones exact; a mixed pair is compared
  // as reals.
  return whole && otherWhole ? Order(*whole, *otherWhole) : Order(value.ToReal(), other.ToReal());
}

const JsonValue& At(const JsonValue& root, std::string_view path) {
  const JsonValue* value = &root;
  for (std::string_view name : Split(path)) {
    if (value->As<JsonValue::List>()) {
      auto index = ToIndex(name);
      // A name that is no index, such as "x" or "-1", becomes an index beyond the end of any list.
      value = &(*value)[index && *index >= 0 ? size_t(*index) : SIZE_MAX];
    } else {
      value = &(*value)[name];
    }
  }
  return *value;
}

void Put(JsonValue& root, std::string_view path, JsonValue value) { ::Put(root, Split(path), std::move(value)); }

JsonValue::Members TakeChildren(JsonValue value) {
  if (auto* members = value.As<JsonValue::Members>()) return std::move(*members);
  JsonValue::Members children;
  if (auto* items = value.As<JsonValue::List>()) {
    for (size_t i = 0; i < items->size(); ++i) {
      // Gaps are left out, but the others keep their index: [null, 5] gives "1": 5.
      if (!(*items)[i].IsNull()) children.emplace_back(std::to_string(i), std::move((*items)[i]));
    }
  }
  return children;
}

}  // namespace DatabaseTree

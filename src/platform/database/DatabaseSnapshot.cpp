/*
 * Sorts and cuts the children once, at construction, so that the readers find them in the right
 * order. Children and ToMap both go through TakeChildren, which makes lists and maps look alike.
 */
#include "platform/database/DatabaseSnapshot.h"

#include <algorithm>

#include "platform/database/DatabaseTree.h"

DatabaseSnapshot::DatabaseSnapshot(std::string key, JsonValue value, const DatabaseOrder& order)
    : _key(std::move(key)), _value(std::move(value)) {
  // A list without an order or limit stays a list in Value and Json.
  bool isOrdered = !order.Child.empty() || order.IsLimited();
  if (isOrdered && _value.As<JsonValue::List>()) _value = DatabaseTree::TakeChildren(std::move(_value));
  auto* members = _value.As<JsonValue::Members>();
  if (!members) return;

  std::ranges::stable_sort(*members, [&](auto& a, auto& b) {
    int difference = 0;
    if (!order.Child.empty()) {
      difference =
          DatabaseTree::Compare(DatabaseTree::At(a.second, order.Child), DatabaseTree::At(b.second, order.Child));
    }
    // Equal values fall back to their keys, which also decide alone where no child is named.
    return difference != 0 ? difference < 0 : DatabaseTree::IsKeyBefore(a.first, b.first);
  });
  if (order.First > 0 && members->size() > size_t(order.First)) members->resize(size_t(order.First));
  if (order.Last > 0 && members->size() > size_t(order.Last)) {
    // Keeps the end of the ascending order: of 1, 2, 3, 4 with Last = 2, 3 and 4 stay.
    members->erase(members->begin(), members->end() - order.Last);
  }
  // A map without children counts as nothing, so Exists answers false.
  if (members->empty()) _value = {};
}

DatabaseSnapshot DatabaseSnapshot::Child(std::string_view path) const {
  auto names = DatabaseTree::Split(path);
  return {names.empty() ? _key : std::string(names.back()), DatabaseTree::At(_value, path)};
}

size_t DatabaseSnapshot::ChildCount() const {
  auto* items = _value.As<JsonValue::List>();
  // Gaps in a list are null and no children: [null, 7] has one.
  if (items) return size_t(std::ranges::count_if(*items, [](auto& item) { return !item.IsNull(); }));
  auto* members = _value.As<JsonValue::Members>();
  return members ? members->size() : 0;
}

std::vector<DatabaseSnapshot> DatabaseSnapshot::Children() const {
  std::vector<DatabaseSnapshot> children;
  for (auto& [key, value] : ToMap()) children.emplace_back(key, std::move(value));
  return children;
}

JsonValue::Members DatabaseSnapshot::ToMap() const { return DatabaseTree::TakeChildren(_value); }

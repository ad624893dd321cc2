#pragma once
#include <initializer_list>
#include <iterator>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/LoopedItems.h"

/// A map that is shared like a `Ref` and keeps the order in which keys were added. Null differs from empty; a new one
/// is empty. A missing key throws `std::out_of_range` where a value must be there, and gives nothing where it may be
/// absent. Entries may come and go while a loop runs over the map: it meets those that were there when it began and
/// still are.
template <class K, class V>
class Map {
public:
  using Key = K;
  using Value = V;
  using Entry = std::pair<const K, V>;

private:
  /// The items of removed entries stay empty until half of them are.
  struct Body : detail::LoopedItems<std::optional<Entry>> {
    std::unordered_map<K, size_t> places;
  };

public:
  Map() : _body(New<Body>()) {}
  Map(std::nullptr_t) {}
  Map(std::initializer_list<Entry> entries) : Map() {
    for (auto& [key, value] : entries) Set(key, value);
  }

  size_t size() const { return _body->places.size(); }
  bool empty() const { return _body->places.empty(); }
  int32_t Count() const { return int32_t(size()); }
  explicit operator bool() const { return bool(_body); }

  /// Null where the key is missing. Valid until the map changes.
  V* Find(const K& key) const {
    auto place = _body->places.find(key);
    return place == _body->places.end() ? nullptr : &_body->items[place->second]->second;
  }
  bool Contains(const K& key) const { return _body->places.contains(key); }
  V& operator[](const K& key) const {
    if (V* value = Find(key)) return *value;
    throw std::out_of_range("Map has no such key");
  }
  V Get(const K& key, V absent = {}) const {
    V* value = Find(key);
    return value ? *value : absent;
  }
  /// The value of the key, which is added with an empty one where it is missing.
  V& Ensure(const K& key) const {
    if (V* value = Find(key)) return *value;
    return Append(key, V{});
  }

  /// Adds the key or changes its value; a key that is there keeps its place.
  void Set(const K& key, V value) const {
    if (V* old = Find(key)) {
      *old = std::move(value);
    } else {
      Append(key, std::move(value));
    }
  }
  /// False, and nothing changes, where the key is there already.
  bool Add(const K& key, V value) const {
    if (Contains(key)) return false;
    Append(key, std::move(value));
    return true;
  }
  bool Remove(const K& key) const {
    auto place = _body->places.find(key);
    if (place == _body->places.end()) return false;
    size_t index = place->second;
    _body->places.erase(place);
    _body->Resizable()[index].reset();
    return true;
  }
  void Clear() const {
    _body->places.clear();
    _body->Resizable().clear();
  }

  /// A map of its own with the same entries.
  Map Copy() const {
    Map copy;
    for (auto& [key, value] : *this) copy.Set(key, value);
    return copy;
  }

  class Iterator {
  public:
    using difference_type = std::ptrdiff_t;
    using value_type = Entry;

    Iterator() = default;
    explicit Iterator(const Map& map) : _cursor(map._body) { SkipRemoved(); }
    Entry& operator*() const { return *Present(); }
    Iterator& operator++() {
      ++_cursor.Index;
      SkipRemoved();
      return *this;
    }
    Iterator operator++(int) {
      Iterator before = *this;
      ++*this;
      return before;
    }
    bool operator==(std::default_sentinel_t) const { return _cursor.IsAtEnd(); }
    bool operator==(const Iterator& other) const { return _cursor.Index == other._cursor.Index; }

  private:
    /// The entry as the map has it now; null where it has gone.
    Entry* Present() const {
      auto& entry = _cursor.Items()[_cursor.Index];
      if (!entry || !_cursor.IsSetAside()) return entry ? &*entry : nullptr;
      auto& body = static_cast<Body&>(_cursor.Holder());
      auto place = body.places.find(entry->first);
      if (place == body.places.end()) return nullptr;
      body.Watch();
      return &*body.items[place->second];
    }
    void SkipRemoved() {
      while (!_cursor.IsAtEnd() && !Present()) ++_cursor.Index;
    }
    typename Body::Cursor _cursor;
  };
  Iterator begin() const { return Iterator(*this); }
  std::default_sentinel_t end() const { return {}; }

  friend bool operator==(const Map& a, const Map& b) { return a._body == b._body; }

private:
  V& Append(const K& key, V value) const {
    Body& body = *_body;
    if (body.Resizable().size() > 16 && body.items.size() > body.places.size() * 2) CloseGaps();
    body.places.emplace(key, body.items.size());
    return body.items.emplace_back(std::in_place, key, std::move(value))->second;
  }
  void CloseGaps() const {
    std::vector<std::optional<Entry>> entries;
    entries.reserve(_body->places.size() + 1);
    for (auto& entry : _body->items) {
      if (!entry) continue;
      _body->places[entry->first] = entries.size();
      entries.emplace_back(std::in_place, entry->first, std::move(entry->second));
    }
    _body->items = std::move(entries);
  }

  Ref<Body> _body;
};

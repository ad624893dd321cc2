#pragma once
#include <initializer_list>
#include <iterator>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/Ref.h"

/// A map that is shared like a `Ref` and keeps the order in which keys were added. Null differs from empty; a new one
/// is empty. A missing key throws `std::out_of_range` where a value must be there, and gives nothing where it may be
/// absent. Entries may come and go while a loop runs over the map.
template <class K, class V>
class Map {
public:
  using Key = K;
  using Value = V;
  using Entry = std::pair<const K, V>;

private:
  struct Body : Object {
    std::vector<std::optional<Entry>> entries;  // removed ones stay empty until half of them are
    std::unordered_map<K, size_t> places;
    int32_t loops = 0;  // while any runs, entries keep their places
  };

  struct Loop {
    Ref<Body> body;
    Loop() = default;
    explicit Loop(Ref<Body> map) : body(std::move(map)) {
      if (body) ++body->loops;
    }
    Loop(const Loop& other) : Loop(other.body) {}
    Loop& operator=(Loop other) noexcept {
      std::swap(body, other.body);
      return *this;
    }
    ~Loop() {
      if (body) --body->loops;
    }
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
    return place == _body->places.end() ? nullptr : &_body->entries[place->second]->second;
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
    _body->entries[index].reset();
    return true;
  }
  void Clear() const {
    _body->places.clear();
    for (auto& entry : _body->entries) entry.reset();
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
    explicit Iterator(const Map& map) : _loop(map._body) { SkipRemoved(); }
    Entry& operator*() const { return *_loop.body->entries[_index]; }
    Iterator& operator++() {
      ++_index;
      SkipRemoved();
      return *this;
    }
    Iterator operator++(int) {
      Iterator before = *this;
      ++*this;
      return before;
    }
    bool operator==(std::default_sentinel_t) const { return _index >= _loop.body->entries.size(); }
    bool operator==(const Iterator& other) const { return _index == other._index; }

  private:
    void SkipRemoved() {
      auto& entries = _loop.body->entries;
      while (_index < entries.size() && !entries[_index]) ++_index;
    }
    Loop _loop;
    size_t _index = 0;
  };
  Iterator begin() const {
    if (!_body) ThrowNull();
    return Iterator(*this);
  }
  std::default_sentinel_t end() const { return {}; }

  friend bool operator==(const Map& a, const Map& b) { return a._body == b._body; }

private:
  V& Append(const K& key, V value) const {
    Body& body = *_body;
    if (body.loops == 0 && body.entries.size() > 16 && body.entries.size() > body.places.size() * 2) CloseGaps();
    body.places.emplace(key, body.entries.size());
    return body.entries.emplace_back(std::in_place, key, std::move(value))->second;
  }
  void CloseGaps() const {
    std::vector<std::optional<Entry>> entries;
    entries.reserve(_body->places.size() + 1);
    for (auto& entry : _body->entries) {
      if (!entry) continue;
      _body->places[entry->first] = entries.size();
      entries.emplace_back(std::in_place, entry->first, std::move(entry->second));
    }
    _body->entries = std::move(entries);
  }

  Ref<Body> _body;
};

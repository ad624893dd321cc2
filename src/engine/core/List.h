#pragma once
#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <vector>

#include "engine/core/LoopedItems.h"

/// A list that is shared like a `Ref`: copies of the handle, and copies of a record that holds it, see the same items.
/// It can be null, which differs from empty; a new one is empty. Access past the end throws `std::out_of_range`.
/// A list may grow and shrink while a loop runs over it: the loop meets the items that were there when it began.
template <class T>
class List {
  static_assert(!std::is_same_v<T, bool>, "std::vector<bool> hands out no references: use List<uint8_t>");

public:
  using Item = T;

  List() : _body(New<Body>()) {}
  List(std::nullptr_t) {}
  List(std::initializer_list<T> items) : List() { _body->items = items; }
  explicit List(std::vector<T> items) : List() { _body->items = std::move(items); }

  size_t size() const { return _body->items.size(); }
  bool empty() const { return _body->items.empty(); }
  int32_t Count() const { return int32_t(size()); }
  explicit operator bool() const { return bool(_body); }

  T& operator[](size_t index) const { return _body->items.at(index); }
  T& First() const { return _body->items.at(0); }
  T& Last() const { return _body->items.at(size() - 1); }

  /// The items for algorithms of the standard library; don't change the list's length meanwhile.
  std::vector<T>& Items() const { return _body->items; }

  void Add(T item) const { _body->Resizable().push_back(std::move(item)); }
  void AddRange(const List& other) const {
    std::vector<T> items = other._body->items;  // `other` may be this list
    std::ranges::move(items, std::back_inserter(_body->Resizable()));
  }
  void Insert(size_t index, T item) const {
    if (index > size()) throw std::out_of_range("List::Insert");
    auto& items = _body->Resizable();
    items.insert(items.begin() + index, std::move(item));
  }
  void RemoveAt(size_t index) const {
    if (index >= size()) throw std::out_of_range("List::RemoveAt");
    auto& items = _body->Resizable();
    items.erase(items.begin() + index);
  }
  /// Removes the first item equal to this one; false where there is none.
  bool Remove(const T& item) const {
    int32_t index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  template <class Condition>
  int32_t RemoveIf(Condition condition) const {
    return int32_t(std::erase_if(_body->Resizable(), condition));
  }
  void Clear() const { _body->Resizable().clear(); }

  /// -1 where there is none.
  int32_t IndexOf(const T& item) const {
    auto found = std::ranges::find(_body->items, item);
    return found == _body->items.end() ? -1 : int32_t(found - _body->items.begin());
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }

  /// The first item that fulfils the condition, or an empty value.
  template <class Condition>
  T Find(Condition condition) const {
    auto found = std::ranges::find_if(_body->items, condition);
    return found == _body->items.end() ? T{} : *found;
  }
  /// A new list of the items that fulfil the condition, in their order.
  template <class Condition>
  List Where(Condition condition) const {
    List result;
    std::ranges::copy_if(_body->items, std::back_inserter(result._body->items), condition);
    return result;
  }
  /// A new list of what the function makes of each item.
  template <class Function>
  auto Select(Function function) const {
    List<std::remove_cvref_t<std::invoke_result_t<Function&, T&>>> result;
    result.Items().reserve(size());
    for (T& item : *this) result.Add(function(item));
    return result;
  }
  /// Sorts by ascending key; equal keys keep their order.
  template <class Key>
  void SortBy(Key key) const {
    std::ranges::stable_sort(_body->Resizable(), {}, key);
  }
  template <class Less>
  void Sort(Less less) const {
    std::ranges::stable_sort(_body->Resizable(), less);
  }
  /// A list of its own with the same items.
  List Copy() const { return List(_body->items); }

  class Iterator {
  public:
    using difference_type = std::ptrdiff_t;
    using value_type = T;

    Iterator() = default;
    explicit Iterator(const List& list) : _cursor(list._body) {}
    T& operator*() const { return _cursor.Items()[_cursor.Index]; }
    Iterator& operator++() {
      ++_cursor.Index;
      return *this;
    }
    Iterator operator++(int) {
      Iterator before = *this;
      ++_cursor.Index;
      return before;
    }
    bool operator==(std::default_sentinel_t) const { return _cursor.IsAtEnd(); }
    bool operator==(const Iterator& other) const { return _cursor.Index == other._cursor.Index; }

  private:
    typename detail::LoopedItems<T>::Cursor _cursor;
  };
  Iterator begin() const { return Iterator(*this); }
  std::default_sentinel_t end() const { return {}; }

  /// Whether both are the same list, not whether they hold equal items.
  friend bool operator==(const List& a, const List& b) { return a._body == b._body; }

private:
  using Body = detail::LoopedItems<T>;
  Ref<Body> _body;
};

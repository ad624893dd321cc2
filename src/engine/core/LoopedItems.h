#pragma once
#include <cstddef>
#include <vector>

#include "engine/core/Ref.h"

namespace detail {
/// The items of a `List` or `Map`. Before their number changes under a running loop, they are set aside for that loop
/// and the holder goes on with a copy: what the loop refers to stays where it is, and it meets each item once.
template <class T>
class LoopedItems : public Object {
public:
  std::vector<T> items;

  /// The items, for adding and removing.
  std::vector<T>& Resizable() {
    if (_isLoopedOver) [[unlikely]]
      SetAside();
    return items;
  }

  /// A running loop is about to refer to the present items.
  void Watch() { _isLoopedOver = true; }

  /// A loop's place in the items as they were when it began.
  class Cursor {
  public:
    Cursor() = default;
    explicit Cursor(Ref<LoopedItems> all) : _all(std::move(all)), _age(_all->_setAside.size()) {
      ++_all->_loops;
      _all->Watch();
    }
    Cursor(const Cursor& other) : Index(other.Index), _all(other._all), _age(other._age) {
      if (_all) ++_all.get()->_loops;
    }
    Cursor& operator=(Cursor other) noexcept {
      std::swap(_all, other._all);
      Index = other.Index;
      _age = other._age;
      return *this;
    }
    ~Cursor() {
      if (_all && --_all.get()->_loops == 0) _all.get()->EndLoops();
    }

    LoopedItems& Holder() const { return *_all.get(); }
    bool IsSetAside() const { return _age != Holder()._setAside.size(); }
    std::vector<T>& Items() const { return IsSetAside() ? Holder()._setAside[_age] : Holder().items; }
    bool IsAtEnd() const { return Index >= Items().size(); }

    size_t Index = 0;

  private:
    Ref<LoopedItems> _all;
    size_t _age = 0;
  };

private:
  void SetAside() {
    _isLoopedOver = false;
    std::vector<T> copy = items;
    _setAside.push_back(std::exchange(items, std::move(copy)));
  }
  void EndLoops() {
    _isLoopedOver = false;
    if (!_setAside.empty()) [[unlikely]]
      std::exchange(_setAside, {});
  }

  std::vector<std::vector<T>> _setAside;
  int32_t _loops = 0;
  bool _isLoopedOver = false;
};
}  // namespace detail

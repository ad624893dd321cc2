#pragma once
#include "engine/core/Ref.h"

/// Looks at an object without keeping it: reads null once the object is destroyed. For whoever only looks back or
/// across, and for every reference to something in the scene. Also refers to an object by one of its interfaces. Access
/// through an empty handle throws `NullReference`, through one whose object has gone `Destroyed`.
template <class T>
class Handle {
public:
  using Type = T;

  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* object) : _object(object) {
    if (!object) return;
    if constexpr (std::is_base_of_v<Object, T>) {
      _life = Life::Of(object);
    } else {
      _life = Life::Of(dynamic_cast<const Object*>(object));
    }
    _life->Retain();
  }
  /// An interface of an object that is at hand: to find the one by the other takes a search.
  Handle(T* part, const Object& whole) : _object(part), _life(Life::Of(&whole)) { _life->Retain(); }
  Handle(const Ref<T>& object) : Handle(object.get()) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Handle(const Ref<U>& object) : Handle(static_cast<T*>(object.get())) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Handle(const Handle<U>& other) : Handle(static_cast<T*>(other.get())) {}
  Handle(const Handle& other) : _object(other._object), _life(other._life) {
    if (_life) _life->Retain();
  }
  Handle(Handle&& other) noexcept
      : _object(std::exchange(other._object, nullptr)), _life(std::exchange(other._life, nullptr)) {}
  ~Handle() {
    if (_life) _life->Release();
  }
  Handle& operator=(Handle other) noexcept {
    std::swap(_object, other._object);
    std::swap(_life, other._life);
    return *this;
  }

  T* get() const { return _life && _life->IsAlive() ? _object : nullptr; }
  T* operator->() const {
    if (!_life) [[unlikely]]
      ThrowNull();
    if (!_life->IsAlive()) [[unlikely]]
      ThrowDestroyed();
    return _object;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return _life && _life->IsAlive(); }

  /// True for a handle that once had an object which has gone since.
  bool IsDestroyed() const { return _life && !_life->IsAlive(); }

  friend bool operator==(const Handle& a, const Handle& b) { return a.get() == b.get(); }
  friend bool operator==(const Handle& a, const T* b) { return a.get() == b; }

private:
  friend struct std::hash<Handle>;
  friend struct std::equal_to<Handle>;

  T* _object = nullptr;
  Life* _life = nullptr;
};

// As the key of a map, a handle stays itself when its object has gone: the entry can still be found and removed.
template <class T>
struct std::hash<Handle<T>> {
  size_t operator()(const Handle<T>& handle) const { return std::hash<const void*>()(handle._life); }
};
template <class T>
struct std::equal_to<Handle<T>> {
  bool operator()(const Handle<T>& a, const Handle<T>& b) const { return a._life == b._life; }
};

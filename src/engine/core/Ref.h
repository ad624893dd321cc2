#pragma once
#include <concepts>
#include <functional>
#include <type_traits>
#include <utility>

#include "engine/core/Object.h"

/// A shared reference that keeps its object alive. Access through a null one throws `NullReference`.
/// `T` may be a type that is only declared, so that headers need not include each other: every shared type has `Object`
/// as its first base, at the same address.
template <class T>
class Ref {
public:
  using Type = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  explicit Ref(T* object) : _object(Checked(object)) { Retain(); }
  Ref(const Ref& other) : _object(other._object) { Retain(); }
  Ref(Ref&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : _object(Checked(other.get())) {
    Retain();
  }
  ~Ref() {
    if (_object) AsObject()->Release();
  }
  Ref& operator=(Ref other) noexcept {
    std::swap(_object, other._object);
    return *this;
  }

  /// Takes over the reference that the creator of an object holds.
  static Ref Adopt(T* object) {
    Ref ref;
    ref._object = Checked(object);
    return ref;
  }

  T* get() const { return _object; }
  T* operator->() const {
    if (!_object) [[unlikely]]
      ThrowNull();
    return _object;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return _object; }

  friend bool operator==(const Ref& a, const Ref& b) { return a._object == b._object; }
  friend bool operator==(const Ref& a, const T* b) { return a._object == b; }

private:
  static T* Checked(T* object) {
    static_assert(std::is_base_of_v<Object, T>,
                  "only an Object can be shared: keep an interface by Handle, or derive it from Object");
    if (static_cast<const void*>(static_cast<const Object*>(object)) != object) ThrowObjectNotFirst();
    return object;
  }
  const Object* AsObject() const { return reinterpret_cast<const Object*>(_object); }
  void Retain() const {
    if (_object) AsObject()->Retain();
  }

  T* _object = nullptr;
};

template <class T, class... Arguments>
Ref<T> New(Arguments&&... arguments) {
  static_assert(std::is_base_of_v<Object, T>);
  return Ref<T>::Adopt(new T(std::forward<Arguments>(arguments)...));
}

/// The same object seen as a `T`; null where it is none.
template <class T, class U>
Ref<T> As(const Ref<U>& object) {
  return Ref<T>(dynamic_cast<T*>(object.get()));
}

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return std::hash<const void*>()(ref.get()); }
};

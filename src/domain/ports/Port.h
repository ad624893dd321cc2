#pragma once
#include "engine/core/Ref.h"

/// A call from the rules up to a layer that they must not know. `T` has a plain answer to everything, so there is
/// always somebody to call; the app sets a class derived from it at its start.
template <class T>
class Port : public Object {
public:
  static T& Current() {
    if (!_current) _current = New<T>();
    return *_current;
  }
  /// Null brings back the plain answers.
  static void Set(Ref<T> port) { _current = std::move(port); }

private:
  static inline Ref<T> _current;
};

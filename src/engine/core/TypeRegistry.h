#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/FieldType.h"

/// Makes objects by the name of their class. Each library has one function that adds its types, and the program calls
/// it: types that register themselves would be dropped by the linker.
class TypeRegistry {
public:
  static TypeRegistry& Shared();

  template <class... Types>
  void Add() {
    (_makers.emplace(TypeName<Types>(), [] { return Ref<Object>(New<Types>()); }), ...);
  }

  /// Null where no type has this name, or the type is no `T`.
  template <class T = Object>
  Ref<T> Create(std::string_view name) const {
    return As<T>(CreateObject(name));
  }

private:
  Ref<Object> CreateObject(std::string_view name) const;
  std::unordered_map<std::string_view, Ref<Object> (*)()> _makers;
};

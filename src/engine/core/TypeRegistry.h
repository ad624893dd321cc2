#pragma once
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "engine/core/FieldType.h"

/// Makes objects by the name of their class. Each library has one function that adds its types, and the program calls
/// it: types that register themselves would be dropped by the linker.
class TypeRegistry {
public:
  static TypeRegistry& Shared();

  template <class... Types>
  void Add() {
    (AddOne<Types>(), ...);
  }

  /// Null where no type has this name, or the type is no `T`.
  template <class T = Object>
  Ref<T> Create(std::string_view name) const {
    return As<T>(CreateObject(name));
  }

  /// A new object of the same class; null where that is unknown.
  Ref<Object> CreateLike(const Object& object) const;

private:
  using Maker = Ref<Object> (*)();

  template <class T>
  void AddOne() {
    Maker maker = [] { return Ref<Object>(New<T>()); };
    _byName.emplace(TypeName<T>(), maker);
    _byType.emplace(typeid(T), maker);
  }
  Ref<Object> CreateObject(std::string_view name) const;

  std::unordered_map<std::string_view, Maker> _byName;
  std::unordered_map<std::type_index, Maker> _byType;
};

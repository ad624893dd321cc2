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

  /// For `CreateLike` alone: the name stays free for whatever content means by it.
  template <class T>
  void AddUnnamed() {
    _byType.emplace(typeid(T), &Make<T>);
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
  static Ref<Object> Make() {
    return New<T>();
  }
  template <class T>
  void AddOne() {
    Name(TypeName<T>(), &Make<T>);
    AddUnnamed<T>();
  }
  /// Throws where another type has the name.
  void Name(std::string_view name, Maker maker);
  Ref<Object> CreateObject(std::string_view name) const;

  std::unordered_map<std::string_view, Maker> _byName;
  std::unordered_map<std::type_index, Maker> _byType;
};

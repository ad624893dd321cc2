#include "engine/core/TypeRegistry.h"

TypeRegistry& TypeRegistry::Shared() {
  static TypeRegistry registry;
  return registry;
}

Ref<Object> TypeRegistry::CreateObject(std::string_view name) const {
  auto maker = _byName.find(name);
  return maker == _byName.end() ? nullptr : maker->second();
}

Ref<Object> TypeRegistry::CreateLike(const Object& object) const {
  auto maker = _byType.find(typeid(object));
  return maker == _byType.end() ? nullptr : maker->second();
}

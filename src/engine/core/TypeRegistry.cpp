/*
 * Builds objects through maker functions kept in two tables, one by class name and one by type.
 */
#include "engine/core/TypeRegistry.h"

TypeRegistry& TypeRegistry::Shared() {
  static TypeRegistry registry;
  return registry;
}

void TypeRegistry::Name(std::string_view name, Maker maker) {
  // emplace leaves an existing entry alone, so a type added twice passes here, its maker being
  // equal.
  if (_byName.emplace(name, maker).first->second == maker) return;
  throw std::logic_error("two types are called " + std::string(name) + ": rename one, or add it by AddUnnamed");
}

Ref<Object> TypeRegistry::CreateObject(std::string_view name) const {
  auto maker = _byName.find(name);
  return maker == _byName.end() ? nullptr : maker->second();
}

Ref<Object> TypeRegistry::CreateLike(const Object& object) const {
  auto maker = _byType.find(typeid(object));
  return maker == _byType.end() ? nullptr : maker->second();
}

#include "engine/core/TypeRegistry.h"

TypeRegistry& TypeRegistry::Shared() {
  static TypeRegistry registry;
  return registry;
}

Ref<Object> TypeRegistry::CreateObject(std::string_view name) const {
  auto maker = _makers.find(name);
  return maker == _makers.end() ? nullptr : maker->second();
}

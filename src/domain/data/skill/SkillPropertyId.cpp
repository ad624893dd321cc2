/*
 * Gives each property name a number on first sight and finds it again later, through one table
 * shared by the whole process.
 */
#include "domain/data/skill/SkillPropertyId.h"

#include <deque>
#include <unordered_map>

namespace {
struct PropertyNames {
  std::deque<std::string> ByIndex{""};  // a deque, since the keys below point into it
  std::unordered_map<std::string_view, uint32_t> Indices{{"", 0}};
};

PropertyNames& KnownProperties() {
  static PropertyNames names;
  return names;
}
}  // namespace

SkillPropertyId::SkillPropertyId(std::string_view name) {
  PropertyNames& names = KnownProperties();
  if (auto known = names.Indices.find(name); known != names.Indices.end()) {
    _index = known->second;
    return;
  }
  _index = uint32_t(names.ByIndex.size());
  // The key views the string stored in the deque, not the caller's, which may be gone later.
  names.Indices.emplace(names.ByIndex.emplace_back(name), _index);
}

const std::string& SkillPropertyId::Name() const { return KnownProperties().ByIndex[_index]; }

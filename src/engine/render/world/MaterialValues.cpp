/*
 * Keeps values in short unsorted vectors, searched by a number that stands for the name. The
 * numbers come from one table shared by all sets, so they mean the same in a material's set and in
 * a renderer's. Setters, readers and Remove all go through IdOf, which enters a name it hasn't
 * met.
 */
#include "engine/render/world/MaterialValues.h"

#include <algorithm>
#include <deque>
#include <string>

#include "engine/render/world/Surface.h"

namespace {

// A deque, because NameOf hands out views into these strings, and growth at the end of a deque
// doesn't move them. It begins with the names of Surface, so that their numbers are their places
// in that array.
std::deque<std::string>& Names() {
  static std::deque<std::string> names(std::begin(Surface::PropertyNames), std::end(Surface::PropertyNames));
  return names;
}

}  // namespace

int MaterialValues::IdOf(std::string_view name) {
  auto& names = Names();
  const auto found = std::find(names.begin(), names.end(), name);
  if (found == names.end()) return int((names.emplace_back(name), names.size() - 1));
  return int(found - names.begin());
}

// Throws std::out_of_range for a number that IdOf hasn't given; a negative one becomes huge and
// throws as well.
std::string_view MaterialValues::NameOf(int id) { return Names().at(size_t(id)); }

void MaterialValues::SetVector(std::string_view name, Vec4 value) {
  const int id = IdOf(name);
  const auto found = std::find_if(_entries.begin(), _entries.end(), [&](const Entry& e) { return e.Id == id; });
  if (found != _entries.end()) {
    found->Value = value;
  } else {
    _entries.push_back({id, value});
  }
}

void MaterialValues::SetFloats(std::string_view name, std::span<const float> values) {
  const int id = IdOf(name);
  std::erase_if(_lists, [&](const List& list) { return list.Id == id; });
  _lists.push_back({id, {values.begin(), values.end()}});
}

void MaterialValues::Remove(std::string_view name) {
  const int id = IdOf(name);
  std::erase_if(_entries, [&](const Entry& e) { return e.Id == id; });
  std::erase_if(_lists, [&](const List& list) { return list.Id == id; });
}

const MaterialValues::Entry* MaterialValues::Find(std::string_view name) const {
  const int id = IdOf(name);
  const auto found = std::find_if(_entries.begin(), _entries.end(), [&](const Entry& e) { return e.Id == id; });
  return found == _entries.end() ? nullptr : &*found;
}

Vec4 MaterialValues::Vector(std::string_view name, Vec4 absent) const {
  const Entry* entry = Find(name);
  return entry ? entry->Value : absent;
}

// SetFloat fills all four parts, so the first is enough.
float MaterialValues::Float(std::string_view name, float absent) const { return Vector(name, Vec4(absent)).x; }

Color MaterialValues::GetColor(std::string_view name, Color absent) const {
  const Entry* entry = Find(name);
  return entry ? Color{entry->Value.x, entry->Value.y, entry->Value.z, entry->Value.w} : absent;
}

/*
 * Turns the text of an enum's declaration into tables that look members up by name and by value.
 * The constructor cuts the text at commas and then at equals signs, counts values on as the
 * language does, sorts the members and indexes their names. Both lookups then read tables that no
 * longer change.
 */
#include "engine/core/Enum.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace {
std::string_view Trim(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  return text;
}

std::string_view CutAt(std::string_view& text, char separator) {
  size_t end = std::min(text.find(separator), text.size());
  std::string_view part = Trim(text.substr(0, end));
  // Without a separator this takes everything and leaves `text` empty, which ends the
  // constructor's loop.
  text.remove_prefix(std::min(end + 1, text.size()));
  return part;
}
}  // namespace

EnumMembers::EnumMembers(const char* enumName, const char* declaration) : _enumName(enumName) {
  int32_t next = 0;
  for (std::string_view rest = declaration; !rest.empty();) {
    std::string_view member = CutAt(rest, ',');
    std::string_view name = CutAt(member, '=');
    if (name.empty()) continue;
    if (std::string_view value = Trim(member); !value.empty()) {
      // An explicit value resets the counter: "None, Hero = 5, Enemy" gives 0, 5 and 6.
      auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), next);
      if (error != std::errc() || end != value.data() + value.size()) {
        throw std::logic_error(_enumName + "." + std::string(name) + ": only plain whole numbers are read as values");
      }
    }
    _members.push_back({std::string(name), next++});
  }
  std::ranges::stable_sort(_members, {}, &Member::Value);
  // The keys are views into the names in `_members`, so they are made after the sort, which moves
  // the strings.
  for (const Member& member : _members) _values.emplace(member.Name, member.Value);
}

std::optional<int32_t> EnumMembers::Find(std::string_view name) const {
  auto found = _values.find(name);
  if (found == _values.end()) return {};
  return found->second;
}

const std::string* EnumMembers::NameOf(int32_t value) const {
  auto found = std::ranges::lower_bound(_members, value, {}, &Member::Value);
  return found != _members.end() && found->Value == value ? &found->Name : nullptr;
}

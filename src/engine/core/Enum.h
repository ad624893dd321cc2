#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// The members of one enum, in ascending order of value, with their names as written.
class EnumMembers {
public:
  struct Member {
    std::string Name;
    int32_t Value;
  };

  /// Reads the list between the braces of the declaration: "None, Hero = 5, Enemy".
  EnumMembers(const char* enumName, const char* declaration);
  EnumMembers(const EnumMembers&) = delete;

  const std::string& EnumName() const { return _enumName; }
  const std::vector<Member>& All() const { return _members; }
  std::optional<int32_t> Find(std::string_view name) const;
  /// Null where no member has this value. Of several with one value, the one declared first.
  const std::string* NameOf(int32_t value) const;

private:
  std::string _enumName;
  std::vector<Member> _members;
  std::unordered_map<std::string_view, int32_t> _values;
};

/// Declares an enum of 32 bits whose members are known by name at run time. Values are left out or plain whole numbers.
///
///   ENUM(E_Team, Player, Enemy, Neutral = 10)
#define ENUM(name, ...)                                        \
  enum class name : int32_t { __VA_ARGS__ };                   \
  [[maybe_unused]] inline const EnumMembers& MembersOf(name) { \
    static const EnumMembers members(#name, #__VA_ARGS__);     \
    return members;                                            \
  }

template <class E>
concept NamedEnum = requires(E e) { MembersOf(e); };

/// The member's name; the number where no member has this value.
template <NamedEnum E>
std::string ToText(E value) {
  const std::string* name = MembersOf(value).NameOf(int32_t(value));
  return name ? *name : std::to_string(int32_t(value));
}

/// By exact name; `absent` where there is no such member.
template <NamedEnum E>
E ParseEnum(std::string_view name, E absent = E{}) {
  auto value = MembersOf(absent).Find(name);
  return value ? E(*value) : absent;
}

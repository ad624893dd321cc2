#pragma once
#include <string_view>

/// As the compiler spells it.
template <class T>
constexpr std::string_view WholeTypeName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.rfind("T = ") + 4);
  text.remove_suffix(1);
  return text;
}

/// The class name without its namespace.
template <class T>
constexpr std::string_view TypeName() {
  std::string_view text = WholeTypeName<T>();
  size_t space = text.substr(0, text.find('<')).rfind("::");
  return space == std::string_view::npos ? text : text.substr(space + 2);
}

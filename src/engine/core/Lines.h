#pragma once
#include <string>
#include <string_view>

/// Puts a line below those that a text has. An empty one adds nothing.
inline void AddLine(std::string& text, std::string_view line) {
  if (!text.empty() && !line.empty()) text += '\n';
  text += line;
}

#pragma once
#include <functional>
#include <string>

/// Descriptions mark factors of a skill's value: "deals <<1.5>> damage".
struct ValueMarks {
  static bool AreIn(const std::string& text) { return text.contains("<<"); }
  /// Each mark becomes what `show` makes of its number. Where one holds no number, all stay as they are.
  static std::string Fill(const std::string& text, const std::function<std::string(float factor)>& show);
  static std::string WithoutBrackets(const std::string& text);
  static std::string WithoutMarks(const std::string& text);
};

/*
 * Finds the marks in a description by one pattern and fills, unwraps or removes them.
 */
#include "domain/data/skill/ValueMarks.h"

#include <vector>

#include "engine/core/Numbers.h"
#include "framework/util/StringUtility.h"

namespace {
// The lazy group ends at the nearest closing brackets, so two marks in one text stay two.
constexpr const char* MarkPattern = "<<(.*?)>>";
}

std::string ValueMarks::Fill(const std::string& text, const std::function<std::string(float)>& show) {
  if (!AreIn(text)) return text;
  std::vector<std::string> values;
  for (const std::string& mark : StringUtility::FindStrings(text, MarkPattern)) {
    // A mark without a number adds no value, leaving fewer values than marks.
    if (auto factor = ParseFloat(mark)) values.push_back(show(*factor));
  }
  return StringUtility::ReplacePatternStrings(text, values, MarkPattern);
}

std::string ValueMarks::WithoutBrackets(const std::string& text) {
  return StringUtility::ReplaceAny(text, {"<<", ">>"}, "");
}

std::string ValueMarks::WithoutMarks(const std::string& text) {
  return AreIn(text) ? StringUtility::RemoveString(text, MarkPattern) : text;
}

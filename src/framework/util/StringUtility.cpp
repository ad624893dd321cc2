/*
 * Searches, cuts and rebuilds texts on copies, so the caller's text stays as it is. Where
 * stretches are paired with replacements or with end marks, all places are found first and their
 * numbers compared, and only then is a result put together from the pieces between. That way a
 * mismatch gives back the whole text and not one half done. Paths go through the same plain
 * replacement as `ReplaceAny`, without regular expressions.
 */
#include "framework/util/StringUtility.h"

#include <algorithm>
#include <regex>

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Utf16.h"

namespace {
void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
  // The search goes on behind what was put in, so a new text that holds the old one isn't replaced
  // again. An empty `from` would be found at each place, so it changes nothing.
  for (size_t at = text.find(from); at != std::string::npos && !from.empty(); at = text.find(from, at + to.size())) {
    text.replace(at, from.size(), to);
  }
}

std::vector<std::smatch> Matches(const std::string& text, const std::regex& pattern) {
  // The matches point into `text`, which must outlive them.
  return {std::sregex_iterator(text.begin(), text.end(), pattern), {}};
}

/// Where a mark stands, at most `count` times, each search going on behind the mark before.
std::vector<size_t> Places(const std::string& text, const std::string& mark, int32_t count) {
  std::vector<size_t> places;
  for (size_t at = text.find(mark); at != std::string::npos && int32_t(places.size()) < count;
       at = text.find(mark, at + mark.size())) {
    places.push_back(at);
  }
  return places;
}
}  // namespace

std::string StringUtility::ReplaceAny(std::string text, const std::vector<std::string>& characters,
                                      std::string_view newValue) {
  for (auto& character : characters) ReplaceAll(text, character, newValue);
  return text;
}

bool StringUtility::HoldsInvisible(std::string_view text) {
  constexpr std::string_view letters[] = {"\u00A0", "\u00AD", "\u115F", "\u1160", "\u180E", "\u200B", "\u200C",
                                          "\u200D", "\u200E", "\u200F", "\u202A", "\u202B", "\u202C", "\u202D",
                                          "\u202E", "\u2060", "\u2061", "\u2062", "\u2063", "\u2064", "\u2066",
                                          "\u2067", "\u2068", "\u2069", "\u2800", "\u3164", "\uFEFF", "\uFFA0"};
  return std::ranges::any_of(letters, [&](std::string_view letter) { return text.contains(letter); });
}

std::string StringUtility::NameInText(std::string_view name) {
  constexpr std::string_view joiner = "\u2060";
  auto isDigit = [](char sign) { return sign >= '0' && sign <= '9'; };
  std::string text;
  for (char before = 0; char sign : name) {
    // Only the first digit of a run gets a joiner: with | for it, "a12b3" becomes "a|12b|3".
    if (isDigit(sign) && !isDigit(before)) text += joiner;
    text += sign;
    if (sign == '<') text += joiner;
    before = sign;
  }
  return text;
}

std::string StringUtility::LimitText(const std::string& text, int32_t limit, const std::string& ending) {
  // What is left for the text itself: 7 units for a limit of 10 and "...". An ending longer than
  // the limit makes it negative, and the text stays whole.
  int32_t rest = limit - int32_t(Utf16::Length(ending));
  if (int32_t(Utf16::Length(text)) <= limit || rest < 0) return text;
  return std::string(Utf16::Sub(text, 0, rest)) + ending;
}

std::string StringUtility::RemoveString(const std::string& text, const std::string& pattern) {
  return std::regex_replace(text, std::regex(pattern), "");
}

std::string StringUtility::FindString(const std::string& text, const std::string& pattern) {
  std::smatch match;
  // A pattern without a group gives the same empty answer as one that isn't found.
  return std::regex_search(text, match, std::regex(pattern)) && match.size() > 1 ? match[1].str() : "";
}

std::vector<std::string> StringUtility::FindStrings(const std::string& text, const std::string& pattern) {
  std::vector<std::string> found;
  std::regex expression(pattern);
  for (auto& match : Matches(text, expression)) {
    if (match.size() > 1) found.push_back(match[1].str());
  }
  return found;
}

std::string StringUtility::ReplacePatternString(const std::string& text, const std::string& replacement,
                                                const std::string& pattern) {
  return std::regex_replace(text, std::regex(pattern), replacement);
}

std::string StringUtility::ReplacePatternStrings(const std::string& text, const std::vector<std::string>& replacements,
                                                 const std::string& pattern) {
  if (text.empty()) return text;
  try {
    std::regex expression(pattern);
    auto matches = Matches(text, expression);
    if (matches.size() != replacements.size()) {
      LogError(Format("[오류] 패턴 개수({0})와 대체 문자열 개수({1})가 일치하지 않음.", int32_t(matches.size()),
                      int32_t(replacements.size())));
      return text;
    }
    std::string result;
    size_t end = 0;
    for (size_t i = 0; i < matches.size(); ++i) {
      auto start = size_t(matches[i].position());
      // `end` is where the match before ended: "a#b#c" with the pattern "#" and the replacements 1
      // and 2 grows to "a1", then "a1b2", and the rest adds "c".
      result += text.substr(end, start - end) + replacements[i];
      end = start + size_t(matches[i].length());
    }
    return result + text.substr(end);
  } catch (const std::exception& error) {
    LogError(std::string("[예외 발생] ") + error.what());
    return text;
  }
}

std::string StringUtility::RemoveString(const std::string& text, const std::string& start, const std::string& end,
                                        int32_t count) {
  // Equal marks would be found at the same places, so no stretch would lie between them.
  if (start == end) {
    LogError("start end need to different");
    return text;
  }
  // Both are sought on their own and paired by their order: the n-th start goes with the n-th end.
  auto starts = Places(text, start, count), ends = Places(text, end, count);
  if (starts.empty() || starts.size() != ends.size()) return text;
  std::string result;
  size_t kept = 0;
  for (size_t i = 0; i < starts.size(); ++i) {
    // The second test catches a start inside the stretch before: "((a))" with "(" and ")" and a
    // count of 2 has starts at 0 and 1, but the first stretch reaches up to 4.
    if (ends[i] < starts[i] || starts[i] < kept) {
      LogError("an end mark stands before its start mark: " + text);
      return text;
    }
    result += text.substr(kept, starts[i] - kept);
    kept = ends[i] + end.size();
  }
  return result + text.substr(kept);
}

std::string FilePathUtil::ReplaceSeparatorToSlash(std::string path) {
  ReplaceAll(path, "¥¥", "/");
  ReplaceAll(path, "\\", "/");
  return path;
}

std::optional<std::string> FilePathUtil::GetDirectoryName(const std::string& path) {
  if (path.empty() || path == "/") return {};
  // Of "a/b" the answer is "a"; of "/b" it is empty, as the slash stands at 0.
  size_t end = path.rfind('/');
  return end == std::string::npos ? "" : ReplaceSeparatorToSlash(path.substr(0, end));
}

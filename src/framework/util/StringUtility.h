#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Routines for texts from tables. Lengths and places count UTF-16 units; patterns are regular expressions. Those that
/// put descriptions together never fail: what can't be done is reported and the text comes back as it was.
struct StringUtility {
  /// Each of the characters becomes `newValue`, one after the other.
  static std::string ReplaceAny(std::string text, const std::vector<std::string>& characters,
                                std::string_view newValue);
  /// A letter that nobody sees, by which two names could differ and look the same.
  static bool HoldsInvisible(std::string_view text);
  /// A player's name for use inside a sentence, whose label takes no part of it for a tag or for an amount.
  static std::string NameInText(std::string_view name);
  /// Cuts a longer text so that with `ending` it has `limit` units.
  static std::string LimitText(const std::string& text, int32_t limit, const std::string& ending);

  static std::string RemoveString(const std::string& text, const std::string& pattern);
  /// The first group of the first match, or of every match.
  static std::string FindString(const std::string& text, const std::string& pattern);
  static std::vector<std::string> FindStrings(const std::string& text, const std::string& pattern);
  /// `$1` in the replacement stands for the first group.
  static std::string ReplacePatternString(const std::string& text, const std::string& replacement,
                                          const std::string& pattern);
  /// The n-th match becomes the n-th replacement, letter by letter. Their numbers must agree.
  static std::string ReplacePatternStrings(const std::string& text, const std::vector<std::string>& replacements,
                                           const std::string& pattern);

  /// Removes up to `count` stretches between two marks of two characters each, marks included.
  static std::string RemoveString(const std::string& text, const std::string& start, const std::string& end,
                                  int32_t count);
};

struct FilePathUtil {
  static std::string ReplaceSeparatorToSlash(std::string path);
  /// The part before the last "/"; empty for a bare name, nothing for an empty path and for the root.
  static std::optional<std::string> GetDirectoryName(const std::string& path);
};

#pragma once
#include <string>
#include <string_view>

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "master/ProjectUtil.h"

/// Reading values from texts, and which scripts a text is written in. A letter is one UTF-16 unit.
namespace ProjectUtil {

void ReportCastingError(std::string_view value, const std::string& enumName);
/// By exact name. Any other text is reported and gives the enum's 0.
template <NamedEnum E>
E ConvertEnum(std::string_view value) {
  const EnumMembers& members = MembersOf(E{});
  auto found = members.Find(value);
  if (!found) ReportCastingError(value, members.EnumName());
  return E(found.value_or(0));
}

/// The texts between separators, empty ones too; none for an empty text.
std::vector<std::string> GetStringSplit(std::string_view text, char separateWord);
/// The values between separators, up to the first that is no `T`.
template <class T>
List<T> GetStringToSplitValue(std::string_view text, char separateWord) {
  List<T> values;
  for (const std::string& part : GetStringToSplitValue(text, separateWord)) {
    T value{};
    if (!SetFromText(&value, TypeOf<T>(), part)) break;
    values.Add(std::move(value));
  }
  return values;
}
/// The number behind the first separator; -1 without one. Throws `std::invalid_argument` where it is no number.
int32_t GetExtractStringConvertInt(std::string_view text, char separateWord);
/// The last name of an address, up to its first point.
std::string GetNameByUrl(std::string_view url);

bool IsKorean(char16_t letter);
bool IsChinese(char16_t letter);
bool IsHiragana(char16_t letter);
bool IsKatakana(char16_t letter);
bool IsKanji(char16_t letter);
bool IsEnglish(char16_t letter);
bool IsNumeric(char16_t letter);

bool IsContainKorean(std::string_view text);
bool IsContainChinese(std::string_view text);
bool IsContainJapanese(std::string_view text);  ///< Han letters count.
bool IsAllChinese(std::string_view text);       ///< False for an empty text.
bool IsEnglish(std::string_view text);          ///< True for an empty text.
/// Holds a part of a Hangul syllable on its own.
bool IsHangulInvalid(std::string_view input);

/// Hangul, kana and Han letters count twice.
int32_t GetLengthForNickname(std::string_view nick);
/// Holds a sign that names must not have.
bool CheckSpecialText(std::string_view txt);
/// Holds nothing but Latin letters, digits, Hangul syllables, "_" and "-".
bool CheckNamingValidiation(std::string_view txt);
/// Without white space at its ends and without zero-width blanks.
std::string TrimInputText(std::string_view text);
/// The same, and without tags in square brackets.
std::string TrimTextSpecial(std::string_view text);

}  // namespace ProjectUtil

/*
 * Splits and parses texts, and judges them letter by letter. The tests for whole texts pass a test
 * for one letter to AnyLetter or EachLetter, which run it over the UTF-16 units. On an empty text
 * AnyLetter is false and EachLetter is true, which decides what the callers say of it.
 */
#include "base/util/ProjectUtilText.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Utf16.h"
#include "framework/util/StringUtility.h"

namespace {
bool IsBetween(char16_t letter, char16_t first, char16_t last) { return first <= letter && letter <= last; }
bool IsSyllable(char16_t letter) { return IsBetween(letter, 0xAC00, 0xD7A3); }

bool IsJapanese(char16_t letter) {
  return ProjectUtil::IsHiragana(letter) || ProjectUtil::IsKatakana(letter) || ProjectUtil::IsKanji(letter);
}

bool AnyLetter(std::string_view text, bool (*test)(char16_t)) { return std::ranges::any_of(Utf16::Units(text), test); }
bool EachLetter(std::string_view text, bool (*test)(char16_t)) { return std::ranges::all_of(Utf16::Units(text), test); }
}  // namespace

void ProjectUtil::ReportCastingError(std::string_view value, const std::string& enumName) {
  LogError(Format("casting error value {0} to {1}", value, enumName));
}

std::vector<std::string> ProjectUtil::GetStringSplit(std::string_view text, char separateWord) {
  std::vector<std::string> parts;
  // The start may equal the size, so a separator at the end still yields a last empty part:
  // "a,,b," gives "a", "", "b" and "".
  for (size_t start = 0; !text.empty() && start <= text.size();) {
    size_t end = std::min(text.find(separateWord, start), text.size());
    parts.emplace_back(text.substr(start, end - start));
    start = end + 1;
  }
  return parts;
}

// "stage_12" split at "_" gives 12.
int32_t ProjectUtil::GetExtractStringConvertInt(std::string_view text, char separateWord) {
  size_t separator = text.find(separateWord);
  if (separator == std::string_view::npos) return -1;
  if (auto number = ParseInt32(text.substr(separator + 1))) return *number;
  throw std::invalid_argument(Format("\"{0}\" doesn't end with a number", text));
}

std::string ProjectUtil::GetNameByUrl(std::string_view url) {
  // "icons/hero.big.png" gives "hero". A slash or point in the very first place doesn't count as a
  // border, so "/hero.png" gives "/hero".
  size_t slash = url.rfind('/');
  size_t start = slash == std::string_view::npos || slash == 0 ? 0 : slash + 1;
  size_t end = std::min(url.find('.', std::max<size_t>(start, 1)), url.size());
  return std::string(url.substr(start, end - start));
}

bool ProjectUtil::IsKorean(char16_t letter) { return IsSyllable(letter) || IsBetween(letter, 0x3131, 0x318E); }
bool ProjectUtil::IsChinese(char16_t letter) { return IsBetween(letter, 0x4E00, 0x9FFF); }
bool ProjectUtil::IsHiragana(char16_t letter) { return IsBetween(letter, 0x3041, 0x30A0) || letter == 0x30FC; }

bool ProjectUtil::IsKatakana(char16_t letter) {
  // Beside the main block these are the voicing marks, which hiragana shares, the small phonetic
  // extensions and the half-width forms.
  return IsBetween(letter, 0x3099, 0x309C) || IsBetween(letter, 0x30A0, 0x30FF) || IsBetween(letter, 0x31F0, 0x31FF) ||
         IsBetween(letter, 0xFF65, 0xFF9F);
}

bool ProjectUtil::IsKanji(char16_t letter) {
  // Overlaps IsChinese, so a text of common Han letters passes as both Chinese and Japanese; the
  // order in which a caller asks matters.
  return IsBetween(letter, 0x4E00, 0x9FCF) || IsBetween(letter, 0xF900, 0xFAFF) || IsBetween(letter, 0x3400, 0x4DBF);
}

bool ProjectUtil::IsEnglish(char16_t letter) { return IsBetween(letter, 'A', 'Z') || IsBetween(letter, 'a', 'z'); }
bool ProjectUtil::IsNumeric(char16_t letter) { return IsBetween(letter, '0', '9'); }

bool ProjectUtil::IsContainKorean(std::string_view text) { return AnyLetter(text, IsKorean); }
bool ProjectUtil::IsContainChinese(std::string_view text) { return AnyLetter(text, IsChinese); }
bool ProjectUtil::IsContainJapanese(std::string_view text) { return AnyLetter(text, IsJapanese); }
bool ProjectUtil::IsAllChinese(std::string_view text) { return !text.empty() && EachLetter(text, IsChinese); }
// The helper's parameter type picks the overload for one letter, so this doesn't call itself.
bool ProjectUtil::IsEnglish(std::string_view text) { return EachLetter(text, IsEnglish); }

bool ProjectUtil::IsHangulInvalid(std::string_view input) {
  return AnyLetter(input, [](char16_t letter) { return IsBetween(letter, 0x3130, 0x318F); });
}

int32_t ProjectUtil::GetLengthForNickname(std::string_view nick) {
  int32_t length = 0;
  // A Hangul syllable and "a" make 3. A letter outside the basic plane, such as an emoji, is two
  // units of 1 each and so counts 2 as well.
  for (char16_t letter : Utf16::Units(nick)) length += IsKorean(letter) || IsJapanese(letter) ? 2 : 1;
  return length;
}

bool ProjectUtil::CheckSpecialText(std::string_view txt) {
  return txt.find_first_of("~!@#$%^&*()=+|\\/:;?\"<>'") != std::string_view::npos;
}

bool ProjectUtil::CheckNamingValidiation(std::string_view txt) {
  return EachLetter(txt, [](char16_t letter) {
    // Takes whole syllables through IsSyllable, not IsKorean, so a single Hangul letter such as
    // U+3131 fails. An empty text passes.
    return IsEnglish(letter) || IsNumeric(letter) || IsSyllable(letter) || letter == '_' || letter == '-';
  });
}

std::string ProjectUtil::TrimInputText(std::string_view text) {
  return StringUtility::ReplaceAny(std::string(Utf16::Trim(text)), {"\u200B"}, "");
}

std::string ProjectUtil::TrimTextSpecial(std::string_view text) {
  // Trims after the tags are gone, because removing one can bare a blank at the end: "Name [x]" is
  // "Name " in between.
  return TrimInputText(StringUtility::RemoveString(std::string(text), R"(\[[^\]]*\]\s*)"));
}

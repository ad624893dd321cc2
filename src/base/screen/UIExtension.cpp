/*
 * Writes texts together with their font and switches nodes, passing over components that are
 * missing. Each text ends up in `SetInFont`, with the font of the player's language unless the
 * caller names one or has it chosen by the characters.
 */
#include "base/screen/UIExtension.h"

#include "base/device/OptionSaveData.h"
#include "base/util/ProjectUtilText.h"
#include "engine/core/Utf16.h"
#include "master/define/E_Language.h"

namespace {
/// An empty font name is that of the player's language.
void SetInFont(const Handle<Text>& text, std::string fontName, std::string msg) {
  if (!text) return;
  if (text->FontName() != fontName) text->SetFont(std::move(fontName));
  text->SetText(std::move(msg));
}

bool IsPlainLatin(std::string_view msg) {
  return std::ranges::all_of(msg, [](unsigned char letter) {
    return ProjectUtil::IsEnglish(letter) || ProjectUtil::IsNumeric(letter) ||
           std::string_view(" .,!?'\"_-@#").contains(letter);
  });
}

std::string FontOfScript(std::string_view msg) {
  if (msg.empty()) return "";
  if (IsPlainLatin(msg)) return "Eng";
  auto language = E_Language(OptionSaveData::Instance()->LanguageIndex);
  bool isJapanese = ProjectUtil::IsContainJapanese(msg), isKorean = ProjectUtil::IsContainKorean(msg);
  // Where both scripts occur, the player's language decides; a player of neither language gets
  // "Chn".
  if (isJapanese && isKorean) {
    isJapanese = language == E_Language::Jpn;
    isKorean = language == E_Language::Kor;
  }
  // Han characters alone don't tell whose they are: a Chinese player reads them as Chinese.
  auto isKana = [](char16_t letter) { return ProjectUtil::IsHiragana(letter) || ProjectUtil::IsKatakana(letter); };
  // A single kana keeps the text Japanese; without one it goes on to the Korean test.
  if (isJapanese && language == E_Language::Chn) isJapanese = std::ranges::any_of(Utf16::Units(msg), isKana);
  return isJapanese ? "Jpn" : isKorean ? "Kor" : "Chn";
}
}  // namespace

void UIExtension::SetActive(const Handle<Component>& component, bool active) {
  if (component) component->GetNode().SetActive(active);
}

void UIExtension::Set(const Handle<Text>& text, std::string msg) { SetInFont(text, "", std::move(msg)); }

void UIExtension::Set(const Handle<Text>& text, E_Localize key) {
  // Tested here too, so that nothing is looked up for a missing piece.
  if (text) Set(text, Localize::Get(key));
}

void UIExtension::SetOrHide(const Handle<Text>& text, std::string msg) {
  // This has to come first, because the next line moves the text away and it can't be tested after
  // that.
  SetActive(text, !msg.empty());
  Set(text, std::move(msg));
}

void UIExtension::SetWithAutoFont(const Handle<Text>& text, std::string msg) {
  // Chosen in a statement of its own: within one call the text might be moved out before the font
  // is worked out, as the order of arguments is not fixed.
  std::string fontName = FontOfScript(msg);
  SetInFont(text, std::move(fontName), std::move(msg));
}

Task<> UIExtension::LoadAndSetText(Handle<Text> text, std::string msg) {
  return LoadAndSetText(std::move(text), "", std::move(msg));
}

Task<> UIExtension::LoadAndSetText(Handle<Text> text, std::string fontName, std::string msg) {
  SetInFont(text, std::move(fontName), std::move(msg));
  co_return;
}

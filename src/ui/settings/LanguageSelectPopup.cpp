/*
 * Offers one flag per translated language and stores the one the player confirms. `ShowAsync`
 * fills the flags and then waits; a click runs `ChooseAsync`, which asks, writes the option, moves
 * the check mark and sends `_subjectChanged`. That signal closes the window with result 1, which
 * `ShowAsync` returns as true.
 */
#include "ui/settings/LanguageSelectPopup.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "master/PopupExtension.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {

/// A language without texts of its own shows the English ones.
std::vector<E_Language> TranslatedLanguages() {
  std::vector<E_Language> languages;
  for (auto& member : MembersOf(E_Language{}).All()) {
    const auto language = E_Language(member.Value);
    // The text for CLOSE stands for the whole language: where it equals the English one, the
    // language is left out. English itself is let in by name, as it would fail the comparison.
    if (language == E_Language::Eng || Localize::Get("CLOSE", language) != Localize::Get("CLOSE", E_Language::Eng))
      languages.push_back(language);
  }
  return languages;
}

}  // namespace

void LanguageSelectPopupItem::Initialize(E_Language language) {
  _language = language;
  _icon->SetSprite(LanguageIconTable::Get()[language]);
  UIExtension::SetWithAutoFont(_name, Localize::GetLanguageNameText(language));
  UnChecked();
}

Task<bool> LanguageSelectPopup::ShowAsync(E_Language current) {
  SetTitle(Localize::Get(E_Localize::SYSTEM_SETTING_LANGUAGE));
  const auto languages = TranslatedLanguages();
  for (size_t index = 0; auto& flag : _caches.Resize(_template, languages.size())) {
    const E_Language language = languages[index++];
    flag->Initialize(language);
    flag->OnClick().Subscribe(this, [this, language] { return ChooseAsync(language); });
  }
  Mark(current);
  co_await AddBottomCloseButtonAsync();
  // Added before the wait begins, so that a confirmed choice ends it with 1 and can be told from a
  // plain close.
  AddCloseTask(_subjectChanged.First(), 1);
  co_await PopupBase::ShowAsync();
  const bool isChanged = co_await WaitInputAsync() == 1;
  OptionSaveData::Instance()->Save();
  co_await HideAsync();
  co_return isChanged;
}

void LanguageSelectPopup::Mark(E_Language language) {
  for (auto& flag : _caches.Shown()) flag->Language() == language ? flag->Checked() : flag->UnChecked();
}

Task<> LanguageSelectPopup::ChooseAsync(E_Language language) {
  // A click on the language in use asks nothing and leaves the window open; a no to the question
  // below leaves it open too.
  if (int32_t(language) == OptionSaveData::Instance()->LanguageIndex) co_return;
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::ASK_CHANGE_LANG)) co_return;
  OptionSaveData::Instance()->LanguageIndex = int32_t(language);
  Mark(language);
  _subjectChanged.Send();
}

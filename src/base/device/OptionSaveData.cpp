/*
 * Keeps one options record in `heldOptions`: the first `Instance` call loads it and passes a
 * record of another version through `VersionResolve`. `Refresh` empties the holder, so the next
 * `Instance` loads again. Saving also switches the language of the texts, which `Instance` by
 * itself doesn't do for a record of the current version.
 */
#include "base/device/OptionSaveData.h"

#include "master/define/E_Language.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"

namespace {
Ref<OptionSaveData> heldOptions;

E_Language LanguageOfDevice() {
  std::string language = Device::Language();
  if (language == "ko") return E_Language::Kor;
  if (language == "ja") return E_Language::Jpn;
  // Compares the beginning, so that "zh" and "zh-TW" both give `Chn`; the other codes must match
  // as a whole.
  if (language.starts_with("zh")) return E_Language::Chn;
  if (language == "es") return E_Language::Es;
  if (language == "ru") return E_Language::Ru;
  return E_Language::Eng;
}
}  // namespace

// The reference is to `heldOptions` itself: one that is kept across `Refresh` becomes null.
const Ref<OptionSaveData>& OptionSaveData::Instance() {
  if (!heldOptions) {
    heldOptions = Load();
    if (heldOptions->Version != CurrentVersion) heldOptions = VersionResolve(heldOptions);
  }
  return heldOptions;
}

void OptionSaveData::Refresh() { heldOptions = nullptr; }

Ref<OptionSaveData> OptionSaveData::VersionResolve(Ref<OptionSaveData> record) {
  // No version has changed the meaning of a field so far.
  record->Version = CurrentVersion;
  record->Save();
  return record;
}

void OptionSaveData::FirstSetting() {
  LanguageIndex = int32_t(LanguageOfDevice());
  Save();
}

void OptionSaveData::Save() {
  ApplyLanguage();
  SaveData::Save();
}

void OptionSaveData::ApplyLanguage() const { Localize::SetLanguage(E_Language(LanguageIndex)); }

/*
 * Finds the text for a key or a table row and picks the column of the wanted language. Most calls
 * use the player's language, one state shared by the whole file and set by `SetLanguage`; some
 * take a language instead. Nearly all paths end in `Choose`, which holds the common fallback to
 * English. Texts are looked up anew at each call, so a change of language shows in the next call,
 * not in strings already handed out.
 */
#include "master/text/Localize.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/ui/widgets/Text.h"
#include "master/ProjectUtil.h"
#include "master/ShippedRow.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/item/EquipMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/text/CharacterTextMaster.h"
#include "master/text/L_EquipMaster.h"
#include "master/text/L_HeroActiveSkillMaster.h"
#include "master/text/L_ShopMaster.h"
#include "master/text/LocalizeMaster.h"
#include "master/text/TipMaster.h"

namespace {
// English until `SetLanguage` is called.
E_Language playerLanguage = E_Language::Eng;
Subject<std::string> subjectMissingKey;

// Languages without a parameter here, such as Spanish, get English. An empty Chinese text does
// too, but empty Korean or Japanese ones don't. All four texts have one type, so the compiler
// won't notice a wrong order.
std::string Choose(E_Language language, const std::string& eng, const std::string& kor, const std::string& jpn,
                   const std::string& chn) {
  switch (language) {
    case E_Language::Kor: return ProjectUtil::CheckString(kor);
    case E_Language::Jpn: return ProjectUtil::CheckString(jpn);
    case E_Language::Chn: return ProjectUtil::CheckString(chn.empty() ? eng : chn);
    default: return ProjectUtil::CheckString(eng);
  }
}

/// Null where there is no such text. That a table can't be read must still be told.
Ref<LocalizeMaster> RowOf(const std::string& key) {
  // The shipped row steps in both when the table is absent and when it lacks the key.
  auto table = LocalizeMaster::GetDictionary();
  auto row = table ? table.Get(key) : nullptr;
  return row ? row : ShippedRow<LocalizeMaster>(key);
}

// The key must be a member of the enum, as the name is dereferenced unchecked.
const std::string& NameOf(E_Localize key) { return *MembersOf(key).NameOf(int32_t(key)); }

// Whole-number division drops the last digit: 2043 / 10 * 10 + 1 is 2041.
Ref<L_HeroActiveSkillMaster> FirstOfItsNumber(const HeroActiveSkillMaster& skill) {
  return L_HeroActiveSkillMaster::Get(skill.id / 10 * 10 + 1);
}

/// A skill without a text of its own has that of the first with its number.
std::string TextOf(const Ref<HeroActiveSkillMaster>& skill,
                   std::string (*read)(const Ref<L_HeroActiveSkillMaster>& texts)) {
  if (!skill) return "";
  // `read` is also given null where there is no row, and must then return an empty text.
  const std::string own = read(L_HeroActiveSkillMaster::Get(skill->id));
  return own.empty() ? read(FirstOfItsNumber(*skill)) : own;
}

/// What a heroine says in this language; empty where it is what a hero says.
std::string FemaleLine(const CharacterTextMaster& line) {
  switch (playerLanguage) {
    case E_Language::Eng: return line.EngFemale;
    case E_Language::Kor: return line.KrFemale;
    case E_Language::Jpn: return line.JpnFemale;
    case E_Language::Chn: return line.ChnFemale;
    default: return "";
  }
}
}  // namespace

void Localize::SetLanguage(E_Language language) {
  playerLanguage = language;
  const std::string* name = MembersOf(language).NameOf(int32_t(language));
  // The language's name doubles as the name of its font; without such a font "Chn" is used.
  Text::SetLanguage(name && Font::Find(*name) ? *name : "Chn");
}

Observable<std::string>& Localize::OnMissingKey() { return subjectMissingKey; }
E_Language Localize::Language() { return playerLanguage; }

// A missing key gives `absent` if that isn't empty, and then nobody is told. Otherwise the key is
// reported and shown in brackets, so that the gap is visible.
std::string Localize::Get(const std::string& key, std::string_view absent) {
  if (auto row = RowOf(key)) return GetLocalizedText(row, playerLanguage);
  if (!absent.empty()) return std::string(absent);
  subjectMissingKey.Send(key);
  return "[" + key + "]";
}

std::string Localize::Get(E_Localize key, std::string_view absent) { return Get(NameOf(key), absent); }

// Here a missing key comes back bare and isn't reported.
std::string Localize::Get(const std::string& key, E_Language language) {
  auto row = RowOf(key);
  return row ? GetLocalizedText(row, language) : key;
}

// The row must not be null.
std::string Localize::GetLocalizedText(const Ref<LocalizeMaster>& row, E_Language language) {
  return Choose(language, row->NameEng, row->NameKr, row->NameJpn, row->NameChn);
}

// A text that doesn't fit its arguments is logged and shown with its placeholders, so a bad
// translation doesn't stop the caller.
std::string Localize::Fill(const std::string& text, std::span<const FormatArgument> arguments) {
  try {
    return Format(text, arguments);
  } catch (const FormatError& error) {
    LogError("text \"" + text + "\": " + error.what());
    return text;
  }
}

// The language is both the one named and the one it is written in. Its name in capitals makes the
// key, so `Kor` gives "SYSTEM_SETTING_KOR", which also serves languages without a row and
// therefore must exist.
std::string Localize::GetLanguageNameText(E_Language language) {
  std::string name = ToText(language);
  std::ranges::transform(name, name.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
  auto row = RowOf("SYSTEM_SETTING_" + name);
  return GetLocalizedText(row ? row : RowOf("SYSTEM_SETTING_KOR"), language);
}

std::string Localize::GetName(const Ref<L_EquipMaster>& row) {
  return row ? Choose(playerLanguage, row->NameEng, row->NameKr, row->NameJpn, row->NameChn) : "";
}
std::string Localize::GetName(const Ref<EquipMaster>& equip) {
  return equip ? GetName(L_EquipMaster::Get(equip->id)) : "";
}

std::string Localize::GetName(const Ref<L_HeroActiveSkillMaster>& row) {
  return row ? Choose(playerLanguage, row->NameEng, row->NameKr, row->NameJpn, row->NameChn) : "";
}
std::string Localize::GetDesc(const Ref<L_HeroActiveSkillMaster>& row) {
  return row ? Choose(playerLanguage, row->DescEng, row->DescKr, row->DescJpn, row->DescChn) : "";
}
// The type of `read` selects the overload for text rows, so this doesn't call itself.
std::string Localize::GetName(const Ref<HeroActiveSkillMaster>& skill) { return TextOf(skill, GetName); }
std::string Localize::GetDesc(const Ref<HeroActiveSkillMaster>& skill) { return TextOf(skill, GetDesc); }

std::string Localize::GetName(const Ref<L_ShopMaster>& row) {
  return row ? Choose(playerLanguage, row->Eng, row->Kor, row->Jpn, row->Chn) : "";
}
std::string Localize::GetDesc(const Ref<L_ShopMaster>& row) {
  if (!row) return "";
  // Handled before `Choose` so that an empty Chinese description stays empty instead of turning
  // English.
  if (playerLanguage == E_Language::Chn) return ProjectUtil::CheckString(row->DescChn);
  return Choose(playerLanguage, row->DescEng, row->Desc, row->DescJpn, "");
}
// Texts go by `ShopId`, not by the item's own key.
std::string Localize::GetName(const Ref<ShopMaster>& item) {
  return item ? GetName(L_ShopMaster::Get(item->ShopId)) : "";
}
std::string Localize::GetDesc(const Ref<ShopMaster>& item) {
  return item ? GetDesc(L_ShopMaster::Get(item->ShopId)) : "";
}

std::string Localize::GetDesc(const Ref<TipMaster>& tip) {
  return tip ? Choose(playerLanguage, tip->Eng, tip->Kr, tip->Jpn, tip->Chn) : "";
}

std::string Localize::GetText(const Ref<CharacterTextMaster>& line, const Ref<HeroMaster>& hero) {
  if (!line) return "";
  // Without a female line, or in a language that has none, the common line below is used.
  if (line->Character == "Current" && hero && !hero->Male) {
    std::string female = ProjectUtil::CheckString(FemaleLine(*line));
    if (!female.empty()) return female;
  }
  return Choose(playerLanguage, line->Eng, line->Kr, line->Jpn, line->Chn);
}

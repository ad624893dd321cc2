#pragma once
#include "engine/core/Format.h"
#include "engine/core/Ref.h"
#include "engine/core/Subject.h"

enum class E_Language : int32_t;
enum class E_Localize : int32_t;
struct CharacterTextMaster;
struct EquipMaster;
struct HeroActiveSkillMaster;
struct HeroMaster;
struct L_EquipMaster;
struct L_HeroActiveSkillMaster;
struct L_ShopMaster;
struct LocalizeMaster;
struct ShopMaster;
struct TipMaster;

/// All texts the player reads, in the player's language. An empty Chinese text shows the English one, but for
/// descriptions of shop items; languages without texts show English.
///
/// A missing key shows as "[key]", so that it is seen on screen. Names and descriptions of a null row are empty.
struct Localize {
  /// Also changes the font of all labels, and the words of those that have a key.
  static void SetLanguage(E_Language language);
  static E_Language Language();
  /// A key was asked for that has no text.
  static Observable<std::string>& OnMissingKey();

  /// `absent` stands for a text that is missing.
  static std::string Get(E_Localize key, std::string_view absent = "");
  static std::string Get(const std::string& key, std::string_view absent = "");
  /// In a language of choice; the key itself where the text is missing.
  static std::string Get(const std::string& key, E_Language language);
  static std::string GetLocalizedText(const Ref<LocalizeMaster>& row, E_Language language);

  /// Fills the places {0}, {1} … of a text. One that doesn't fit its arguments is reported and shown as it is.
  template <class... Values>
  static std::string GetWithArgs(E_Localize key, const Values&... values) {
    return WithArgs(Get(key), values...);
  }
  template <class... Values>
  static std::string WithArgs(const std::string& text, const Values&... values) {
    return Fill(text, std::array<FormatArgument, sizeof...(Values)>{values...});
  }

  /// Writes a text into a widget; nothing happens where that is missing.
  template <class Widget>
  static void SetText(const Widget& text, E_Localize key, std::string_view absent = "") {
    if (text) text->SetText(Get(key, absent));
  }

  /// What a language calls itself.
  static std::string GetLanguageNameText(E_Language language);

  static std::string GetName(const Ref<L_EquipMaster>& row);
  static std::string GetName(const Ref<EquipMaster>& equip);
  static std::string GetName(const Ref<L_HeroActiveSkillMaster>& row);
  static std::string GetDesc(const Ref<L_HeroActiveSkillMaster>& row);
  /// A skill without texts of its own takes those of the first level of its group: 2043 those of 2041.
  static std::string GetName(const Ref<HeroActiveSkillMaster>& skill);
  static std::string GetDesc(const Ref<HeroActiveSkillMaster>& skill);
  static std::string GetName(const Ref<L_ShopMaster>& row);
  static std::string GetDesc(const Ref<L_ShopMaster>& row);
  static std::string GetName(const Ref<ShopMaster>& item);
  static std::string GetDesc(const Ref<ShopMaster>& item);
  static std::string GetDesc(const Ref<TipMaster>& tip);
  /// A story line; what the player's own hero says may differ for a heroine.
  static std::string GetText(const Ref<CharacterTextMaster>& line, const Ref<HeroMaster>& hero);

private:
  static std::string Fill(const std::string& text, std::span<const FormatArgument> arguments);
};

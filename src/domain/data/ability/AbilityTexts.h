#pragma once
#include <string>

enum class E_Language : int32_t;
struct EquipSkillMaster;

/// What an ability says about itself, in one language.
struct AbilityTexts {
  /// All that the shown values depend on.
  struct Values {
    int32_t UserValue = 0;
    int32_t BaseLevel = 1, Level = 1;  ///< Without and with what hero skills add.
    int32_t AwakenLevel = 1;
    bool IsRune = false;
  };
  /// In the player's language.
  static AbilityTexts Write(const EquipSkillMaster& row, const Values& values);

  E_Language Language{};
  std::string Name, Header, Desc, Point, PointEx, Properties;
};

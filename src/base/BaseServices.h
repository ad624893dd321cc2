#pragma once
#include "framework/GameServices.h"

/// Answers the framework from the game's tables and its sound manager. The app derives from it to add what needs the
/// player or the widget kit.
class BaseServices : public GameServices {
public:
  std::string Text(std::string_view key, std::string_view absent = "") const override;
  int32_t Setting(std::string_view key, int32_t absent) const override;
  void PlaySound(std::string_view name) const override;
  /// By weight, among the occasion's own tips and the common ones; a first start keeps to its own where it has any.
  /// Empty where there are none.
  std::string Tip(std::string_view tipType) const override;
};

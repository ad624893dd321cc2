#pragma once
#include "domain/cloud/social/BadWords.h"
#include "ui/kit/dialogs/TextInputPopup.h"

enum class E_Localize : int32_t;

/// Asks for a nickname that keeps the rules. Whether it is free, and what it costs, is the opener's business.
class UserNameChangePopup : public TextInputPopup {
public:
  /// Empty where the player has closed the window. The first name is free: a later one's button shows the price. What
  /// was typed before and refused stands there to be changed.
  Task<std::string> ShowAsync(std::string nick, bool firstCreate, std::string typed = "");
  bool IsBadWord(std::string_view text) const { return _badwords.AreIn(text); }

private:
  std::optional<E_Localize> FaultOf(const std::string& line) const override;

  BadWords _badwords;
};

#pragma once
#include <string>

#include "engine/ui/widgets/Text.h"

/// Shows a tip while the player waits. Which one, the game decides by the occasion: "Common", "GameOver", "Raid" …
class TipView : public Component {
public:
  void Show(const std::string& tipType);
  void Show(NamedEnum auto tipType) { Show(ToText(tipType)); }
  /// Of the tip that was shown last.
  const std::string& CurrentTipType() const { return _currentTipType; }
  FIELDS(_tip, _title)

private:
  Handle<Text> _tip, _title;
  std::string _currentTipType = "Common";
};

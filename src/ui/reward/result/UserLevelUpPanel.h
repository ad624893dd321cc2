#pragma once
#include "engine/ui/widgets/Text.h"
#include "ui/reward/result/ResultPanel.h"

/// A new level of the account, with what it has brought.
class UserLevelUpPanel : public ResultPanel {
  Handle<Text> _levelText;
  FIELDS(_levelText)

public:
  /// Ends when it is dismissed, and has hidden by then.
  Task<> InitializeAsync(int32_t level, Rewards rewardItems, bool autoClose);
};

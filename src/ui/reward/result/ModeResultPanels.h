#pragma once
#include <string>

#include "engine/ui/widgets/Text.h"
#include "ui/reward/result/ResultPanel.h"

/// The end of a battle that is fought for a score.
class ScoreResultPanel : public ResultPanel {
protected:
  /// Brings the panel in, counts the score up in this format, and opens the chests: what they held has been granted.
  Task<> ShowScoreAsync(int64_t score, std::string format, Rewards rewardItems);

  Handle<Text> _score;
  FIELDS(_score)
};

/// Made by `PanelManager::MakeResult`.
class DefenceResultPanel : public ScoreResultPanel {
public:
  /// Ends when it is dismissed.
  Task<> InitializeAsync(int64_t score, Rewards rewardItems, bool openNextLevel);
};

/// Made by `PanelManager::MakeResult`.
class NoDieBossResultPanel : public ScoreResultPanel {
  Handle<Text> _killMonster, _levelBonus;
  FIELDS(_killMonster, _levelBonus)

public:
  /// Ends when it is dismissed. `levelBonus` is the level's factor on the score, a thousandth for 100 %.
  Task<> InitializeAsync(int64_t score, int32_t killCount, float levelBonus, Rewards rewardItems, bool openNextLevel);
};

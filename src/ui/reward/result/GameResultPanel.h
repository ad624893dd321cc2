#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/result/ResultPanel.h"

class DataWorld;

/// The end of a battle: where it was fought, for how long, and what it has brought.
class GameResultPanel : public ResultPanel {
protected:
  void ShowFacts(const DataWorld& world, float playtime, int32_t kill);
  void OfferDamageMeter();
  /// Opens the chests: the first ones together, then the others one by one.
  static Task<> RevealAsync(Cells together, Cells inTurn);

  Handle<Text> _worldText, _killText;
  Maybe<Text> _playTimeText;
  Handle<Button> _damageMeterButton;
  FIELDS(_worldText, _playTimeText, _killText, _damageMeterButton)

private:
  Task<> ShowDamageMeter();
};

/// A victory. Made by `PanelManager::MakeResult`.
class GameClearPanel : public GameResultPanel {
  Handle<Node> _firstClearRewardRoot;
  Handle<RewardIconView> _firstClearRewardTemplate;
  FIELDS(_firstClearRewardRoot, _firstClearRewardTemplate)

public:
  /// Ends when it is dismissed. `firstClearRewards` may be null.
  Task<> InitializeAsync(Ref<DataWorld> dataWorld, Rewards rewardItems, float playtime, int32_t kill,
                         Rewards firstClearRewards, bool autoClose);
};

/// A defeat. Made by `PanelManager::MakeResult`.
class GameOverPanel : public GameResultPanel {
public:
  /// Ends when it is dismissed. `progress` doesn't show.
  Task<> InitializeAsync(Ref<DataWorld> dataWorld, Rewards rewardItems, float playtime, int32_t kill, float progress,
                         bool autoClose);
  /// Abilities that the hero could have had.
  void TellWaitingPicks(int32_t count);

private:
  Handle<Text> _tipText;
  Maybe<Text> _waitingPicks;
  std::string _sound = "se_lose";
  FIELDS(_tipText, _waitingPicks, _sound)
};

/// The end of a boss rush. It always comes, and what counts is how far the rush has gone: so it is no defeat.
class BossRushOverPanel : public GameOverPanel {};

#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/modes/league/LeagueOutcome.h"
#include "ui/modes/league/LeagueProgressView.h"

class DataRewardItem;

/// The end of a league battle: what it was worth, and how far the week's score has come. Made by
/// `PanelManager::MakeResult`.
class LeagueResultPanel : public Component {
public:
  /// Gives the reward for leaving a league, of one league at most. Ends when it is dismissed.
  Task<> InitializeAsync(LeagueOutcome outcome);

  /// For a week's score that has risen. Saves, and returns what was given.
  static List<Ref<DataRewardItem>> GrantLeagueUp(int32_t scoreBefore, int32_t score);

private:
  Task<> CountUpAsync(Handle<CanvasGroup> line, Handle<Text> number, int32_t value, float seconds);

  Handle<LeagueProgressView> _leagueProgressView;
  Handle<Text> _baseScore, _myKill, _killGapBonus, _battleRateBonus, _score, _totalScore;
  Handle<CanvasGroup> _scoreRoot, _totalScoreRoot;
  Handle<Node> _winTitleRoot, _loseTitleRoot;
  Handle<AnimationClipPlayer> _animation;
  Handle<Button> _button;
  FIELDS(_leagueProgressView, _baseScore, _myKill, _killGapBonus, _battleRateBonus, _score, _totalScore, _scoreRoot,
         _totalScoreRoot, _winTitleRoot, _loseTitleRoot, _animation, _button)
};

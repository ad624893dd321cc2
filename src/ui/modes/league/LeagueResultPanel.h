#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/modes/league/LeagueOutcome.h"
#include "ui/modes/league/LeagueProgressView.h"

/// The end of a league battle: what it was worth, and how far the week's score has come. Made by
/// `PanelManager::MakeResult`.
class LeagueResultPanel : public Component {
public:
  /// Ends when it is dismissed.
  Task<> InitializeAsync(LeagueOutcome outcome);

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

#pragma once
#include "app/flow/FlowPart.h"

/// Sets a stage going, with what comes at such a moment: the first story, the tutorial, the windows after an
/// ascension, and the stories of contents that have opened.
class BattleStart : public FlowPart {
public:
  using FlowPart::FlowPart;

  /// Steps of the player's tutorial. Below the first one, the first story is still to come.
  static constexpr int32_t TutorialRuns = 10, TutorialDone = 20;

  /// Where a run may be hard, it begins without the coins of the boss rush. Goes before the time away is paid, which
  /// stays the player's.
  void LeaveRushCoins() const;
  Task<> StartAsync(int32_t startWave = 0);
  /// Tells the first story that is due, if nothing else has the screen.
  Task<> StoryCheck(bool ignoreAutobattle);
  /// Shows a pointer for some seconds of game time.
  void TutorialMark(Handle<Node> pointer) const;

private:
  void StartMissionsOrTutorial();
  Task<> TutorialAsync();
  Task<> UntilHeroDoes(Observable<>& (GoCharacterHero::*action)()) const;
  Task<> FinishAscensionAsync();
  /// Once after each ascension, also where the game was closed before the answer.
  Task<> ChooseDifficultyAsync();
  bool IsTimeForStory(bool ignoreAutobattle) const;

  bool _isInTutorial = false;  // the idle stage starts anew after each run of waves, the tutorial goes on
};

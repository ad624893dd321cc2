#pragma once
#include "app/flow/FlowPart.h"

/// Sets a stage going, with what comes at such a moment: the first story, the tutorial, the windows after an
/// ascension, and the stories of contents that have opened.
class BattleStart : public FlowPart {
public:
  using FlowPart::FlowPart;

  /// Steps of the player's tutorial. Below the first one, the first story is still to come.
  static constexpr int32_t TutorialRuns = 10, TutorialDone = 20;

  Task<> StartAsync(int32_t startWave = 0);
  /// What has opened and wasn't announced at once: nobody was there, or the game has ended before.
  Task<> TellNewsAsync() const;
  /// Tells the first story that is due, if nothing else has the screen.
  Task<> StoryCheck(bool ignoreAutobattle);
  /// On the idle stage behind a lost boss: why it was lost, and what it has changed or how to grow. Who is away hears
  /// it when they are back.
  Task<> FollowDefeatAsync(bool isAdvised);
  /// Shows a pointer for some seconds of game time.
  void TutorialMark(Handle<Node> pointer) const;

private:
  void StartMissionsOrTutorial();
  Task<> TutorialAsync();
  Task<> UntilHeroDoes(Observable<>& (GoCharacterHero::*action)()) const;
  /// What it has opened, and at which difficulty the new run is played: until the player has answered that.
  Task<> FinishAscensionAsync();
  Task<> TellWhatHasOpenedAsync(int32_t stageBefore);
  bool IsTimeForStory(bool ignoreAutobattle) const;

  // The idle stage starts anew after each run of waves; the tutorial goes on, and so do the windows.
  bool _isInTutorial = false, _isAscensionTold = false;
};

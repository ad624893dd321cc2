#pragma once
#include <string>

#include "master/stage/WorldMaster.h"
#include "ui/modes/LevelSelector.h"
#include "ui/modes/ModePanel.h"

enum class E_StoryStamp : int32_t;
enum class E_WorldType : int32_t;

/// The base of the panels on which the player chooses a level of a mode, and pays for its battle.
class LadderPanel : public ModePanel {
protected:
  void Awake() override;

  /// The rows of a mode that has a world for each level. Null where a level has none.
  static Ref<WorldMaster> WorldOf(E_WorldType mode, int32_t level);
  /// The one behind the last that was cleared, as far as the mode has worlds.
  static int32_t HighestLevel(E_WorldType mode, int32_t cleared);

  int32_t Level() const { return _levels->Level(); }
  /// Shows the panel as it is filled, with the story first if there is one, and ends when it has closed.
  Task<> RunAsync(std::optional<E_StoryStamp> story = {});

  /// `step` is 0 at the opening.
  virtual void ShowLevel(int32_t step) {}
  /// Also each second, for time refills what the player pays with.
  virtual void UpdateButtons() = 0;

  Handle<LevelSelector> _levels;
  FIELDS(_levels)
};

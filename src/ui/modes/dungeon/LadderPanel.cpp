/*
 * Runs the common course of a panel with levels: a change in the selector redraws the level and
 * the buttons, and a timer redraws the buttons each second. A derived panel must fill itself and
 * its selector before it awaits RunAsync, which draws both at once and ends when the panel closes.
 */
#include "ui/modes/dungeon/LadderPanel.h"

#include "engine/core/Waits.h"
#include "master/define/StageEnums.h"
#include "ui/main/PanelManager.h"

void LadderPanel::Awake() {
  ModePanel::Awake();
  _levels->OnChange().Subscribe(this, [this](int32_t step) {
    ShowLevel(step);
    UpdateButtons();
  });
}

Ref<WorldMaster> LadderPanel::WorldOf(E_WorldType mode, int32_t level) {
  return WorldMaster::GetList().Find(
      [&, type = ToText(mode)](auto& row) { return row->WorldType == type && row->Index == level; });
}

// With worlds 1 to 10, a cleared level of 3 gives 4 and one of 10 stays at 10. A mode without rows
// gives 0.
int32_t LadderPanel::HighestLevel(E_WorldType mode, int32_t cleared) {
  int32_t last = 0;
  for (auto& row : WorldMaster::GetList()) {
    if (row->WorldType == ToText(mode)) last = std::max(last, row->Index);
  }
  return std::min(cleared + 1, last);
}

Task<> LadderPanel::RunAsync(std::optional<E_StoryStamp> story) {
  ShowLevel(0);
  UpdateButtons();
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { UpdateButtons(); }));
  DismissOnResume();

  co_await FadeInAsync();
  if (story) co_await PanelManager::Instance()->ShowStoryAnimation(*story, [this] { return IsOpen(); });
  Cover();
  co_await WaitForCloseAsync();
}

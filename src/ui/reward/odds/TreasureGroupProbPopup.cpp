/*
 * Opens the odds of a chest at its present level and lets the player step through the others.
 * `OpenFor` collects one treasure group for each step, `ShowAsync` keeps that list and binds the
 * two buttons, and `ShowLevelAsync` draws the group at an index and sets which buttons answer.
 */
#include "ui/reward/odds/TreasureGroupProbPopup.h"

#include "base/App.h"
#include "domain/rules/score/Formula.h"
#include "domain/userdata/treasure/ChestDraw.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/reward/odds/TreasureGroupProbView.h"

Task<> TreasureGroupProbPopup::OpenFor(int32_t chestKey) {
  const ChestDraw draw(chestKey);
  const auto groups = App::Formula()->GetChestGroupIdsForLevel(chestKey);
  // A first draw has its own group, which goes to the front and is opened at index 0. Otherwise
  // levels count from 1, so level 3 opens at index 2.
  if (draw.IsFirst) groups.Insert(0, draw.TreasureGroupId);
  return OpenWindow<TreasureGroupProbPopup>(groups, draw.IsFirst ? 0 : draw.Level - 1);
}

Task<> TreasureGroupProbPopup::ShowAsync(List<int32_t> groupKey, int32_t current) {
  _groups = groupKey;
  co_await ShowLevelAsync(current);
  ButtonClickEventHelper::OnClickEvent(_levelDown).Subscribe(this, [this] { return ShowLevelAsync(_level - 1); });
  ButtonClickEventHelper::OnClickEvent(_levelUp).Subscribe(this, [this] { return ShowLevelAsync(_level + 1); });
  co_await ShowUntilClosed(this, _btn_close);
}

Task<> TreasureGroupProbPopup::ShowLevelAsync(int32_t level) {
  // Without groups the upper bound below would be -1, which `std::clamp` doesn't allow.
  if (_groups.empty()) co_return;
  const int32_t last = _groups.Count() - 1;
  _level = std::clamp(level, 0, last);
  const int32_t group = _groups[size_t(_level)];
  const std::string caption = Localize::Get(Format("Treasure_{0}", group));
  // A group without a text of its own is named by its position, so index 0 reads "Level 1".
  co_await _treasureView->InitializeAsync(caption.empty() ? Format("Level {0}", _level + 1) : caption, group);
  _levelDown->SetInteractable(_level > 0);
  _levelUp->SetInteractable(_level == 0 || _level < last);
}

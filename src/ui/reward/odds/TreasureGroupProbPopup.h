#pragma once
#include "framework/popup/PopupBase.h"
#include "ui/reward/odds/TreasureGroupProbView.h"

class Button;

/// Leafs through the levels of a chest, each with the chances of its grades.
class TreasureGroupProbPopup : public PopupBase {
public:
  /// For a kind of chest of the shop, at the level at which it draws now.
  static Task<> OpenFor(int32_t chestKey);

  /// The treasure group of each level, and the index to open at.
  Task<> ShowAsync(List<int32_t> groupKey, int32_t current);

private:
  Task<> ShowLevelAsync(int32_t level);

  List<int32_t> _groups;
  int32_t _level = 0;

  Handle<TreasureGroupProbView> _treasureView;
  Handle<Button> _btn_close, _levelDown, _levelUp;
  FIELDS(_treasureView, _btn_close, _levelDown, _levelUp)
};

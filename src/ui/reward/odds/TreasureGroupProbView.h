#pragma once
#include <optional>

#include "engine/scene/Component.h"
#include "ui/kit/RowCopies.h"

class Button;
class Image;
class Text;
struct TreasureGroupMaster;

/// The chance of one grade, on the ground of that grade.
class TreasureGroupProbViewItem : public Component {
public:
  void Initialize(const Ref<TreasureGroupMaster>& row, float rate);
  /// With `isAnimation` the figure counts there, and flashes where it rises.
  void UpdateView(const Ref<TreasureGroupMaster>& row, float rate, bool isAnimation);

private:
  void ShowGrade(int32_t grade);
  void ShowRate(float rate);

  float _currentRate = 0;
  Handle<Image> _frame;
  Handle<Text> _grade, _prob;
  FIELDS(_frame, _grade, _prob)
};

/// A chest with the chances of its grades, and a button to the odds of each thing in it. Its piece is `ChestOdds`.
class TreasureGroupProbView : public Component {
public:
  Task<> InitializeAsync(std::string title, int32_t groupId);
  /// Moves the rows and the button on to another group; the title stays. Fails for a group without rows.
  Task<> UpdateAsync(int32_t groupId, bool isAnimation);

protected:
  void Awake() override;

private:
  int32_t _groupId = 0;
  RowCopies<TreasureGroupProbViewItem> _caches;

  Handle<TreasureGroupProbViewItem> _prefab;
  Handle<Text> _title;
  Handle<Image> _icon;
  Maybe<Button> _btn_detail;
  FIELDS(_prefab, _title, _icon, _btn_detail)
};

#pragma once
#include <vector>

#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/IconView.h"

class DataMainSkill;
class UserMainSkillModel;

/// A main skill; one of the player's with its cards against those of the next awakening. Its piece is `SkillCell`.
class SkillIconView : public IconView {
public:
  Task<> InitializeAsync(Ref<DataMainSkill> skill);
  /// Null empties the cell.
  Task<> InitializeAsync(Ref<UserMainSkillModel> skill);
  void UpdateView(const Ref<UserMainSkillModel>& skill);
  void HideSlotMark();
  void SetEmpty();

private:
  void ShowGrowth(const DataMainSkill& skill, bool showsLevel);

  Handle<Image> _frame;
  Maybe<Text> _level, _awakenLevel, _count;
  Maybe<Slider> _levelSlider;
  Maybe<Node> _levelRoot, _awakenRoot, _gaugeRoot, _emptyRoot;
  std::vector<Handle<Node>> _skillTypeMarks;  // attack, support, active skill
  Handle<Node> _mainRoot;
  FIELDS(_frame, _level, _awakenLevel, _count, _levelSlider, _levelRoot, _awakenRoot, _gaugeRoot, _skillTypeMarks,
         _mainRoot, _emptyRoot)
};

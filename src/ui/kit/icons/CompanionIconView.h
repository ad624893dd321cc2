#pragma once
#include "engine/core/Color.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/IconView.h"

/// What the cells of pets and supporters share.
class CompanionIconView : public IconView {
public:
  void SetEmpty();

protected:
  /// Without the gauge of cards.
  void ShowCompanion(int32_t level, Color color);

  Handle<Image> _frame;
  Maybe<Text> _level, _count;
  Maybe<Slider> _levelSlider;
  Maybe<Node> _levelRoot, _gaugeRoot, _emptyIcon;
  FIELDS(_frame, _level, _count, _levelSlider, _levelRoot, _gaugeRoot, _emptyIcon)
};

#pragma once
#include "framework/carousel/IndicatorBase.h"
#include "framework/carousel/ToggleIndicatorItem.h"

/// A row of signs, one for each page, that switch their look.
class ToggleIndicator : public IndicatorBase {
  Handle<ToggleIndicatorItem> _baseTip;              // the template; hidden
  std::vector<Maybe<ToggleIndicatorItem>> _objects;  // a field, so that a copy knows the copied signs as its own
  FIELDS(_baseTip, _objects)

public:
  void Initialize(int32_t count) override;
  void SetSelectedIndex(int32_t index) override;
};

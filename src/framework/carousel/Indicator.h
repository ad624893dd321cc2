#pragma once
#include "framework/carousel/IndicatorBase.h"

/// A row of equal dots in which one that looks different moves. Its parent holds nothing but the dots.
class Indicator : public IndicatorBase {
  Handle<Node> _activeObject, _inactiveObject;
  FIELDS(_activeObject, _inactiveObject)

public:
  void Initialize(int32_t count) override;
  void SetSelectedIndex(int32_t index) override { _activeObject->SetSiblingIndex(index); }
};

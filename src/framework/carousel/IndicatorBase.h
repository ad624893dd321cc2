#pragma once
#include "engine/scene/Component.h"

/// Shows by dots or the like which of several pages is open.
class IndicatorBase : public Component {
public:
  virtual void Initialize(int32_t count) = 0;
  virtual void SetSelectedIndex(int32_t index) = 0;
};

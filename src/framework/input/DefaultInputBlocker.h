#pragma once
#include "engine/ui/input/TouchArea.h"
#include "framework/input/InputBlockController.h"

/// Lies over everything and ends each touch while input is blocked. There is one for the whole game; it also keeps the
/// back key still, and as long as a request runs.
class DefaultInputBlocker : public TouchArea {
public:
  bool CatchesTouch(float) const override { return InputBlockController::IsBlocking(); }

protected:
  void Awake() override;
};

#pragma once
#include "battle/view/input/IHeroController.h"

/// Steers with W, A, S and D, and dashes with the space bar.
class KeyboardController : public IHeroController {
public:
  void Start() override;
  void Stop() override;

private:
  void Read();

  Subscription _disposable;
  Vec3 _currentDirection{0};
};

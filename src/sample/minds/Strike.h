#pragma once
#include <optional>

#include "sample/minds/FighterAction.h"

/// Plays an attack of the animator. What it does to the foe, the clip tells the attack components of the fighter at the
/// right moment.
class Strike : public FighterAction {
  int32_t _type = 1;
  FIELDS(_type)

private:
  void OnExecute() override;
  void OnUpdate() override;
  std::optional<Task<>> _end;
};

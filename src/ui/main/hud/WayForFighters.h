#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"

/// Gone from the start of a fight with a boss or of another mode until the idle stage is back: there the ground counts,
/// and what came up with the last blow would lie under the finger that still fights.
class WayForFighters : public Component {
protected:
  void LateUpdate() override;

private:
  bool _isFight = false;
  Handle<CanvasGroup> _group;
  FIELDS(_group)
};

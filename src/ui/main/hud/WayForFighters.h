#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"

/// Gone for as long as a boss or another mode is fought: there the ground counts, and what it offers can wait.
class WayForFighters : public Component {
protected:
  void LateUpdate() override;

private:
  Handle<CanvasGroup> _group;
  FIELDS(_group)
};

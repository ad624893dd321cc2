#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"

/// Fades for as long as the hero or a boss stands beneath it in a fight.
class WayForFighters : public Component {
protected:
  void LateUpdate() override;

private:
  bool HidesAFighter() const;

  Handle<CanvasGroup> _group;
  FIELDS(_group)
};

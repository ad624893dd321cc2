#pragma once
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Slider.h"
#include "sample/battle/Fighter.h"

/// Follows a fighter and shows by the gauge on its node how much health it has, while it stands.
class HealthBar : public Component {
  bool _hidesWhenFull = false;
  FIELDS(_hidesWhenFull)

public:
  void Follow(Handle<Fighter> fighter);

protected:
  void LateUpdate() override;

private:
  Handle<Slider> _gauge;
  Handle<Fighter> _fighter;
};

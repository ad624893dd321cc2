#pragma once
#include "engine/ui/widgets/Slider.h"
#include "sample/battle/Fighter.h"

/// Follows a fighter and shows by the gauge on its node how much health it has, until it falls.
class HealthBar : public Component {
public:
  void Follow(Handle<Fighter> fighter);
  /// The fighter has fallen or gone.
  Observable<>& OnEnd() { return _subjectEnd; }

protected:
  void LateUpdate() override;

private:
  Handle<Slider> _gauge;
  Handle<Fighter> _fighter;
  Subject<> _subjectEnd;
};

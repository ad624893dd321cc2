#pragma once
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"

/// Tells where the squad is and how much of the wave has fallen.
class StageView : public Component {
  Handle<Text> _name;
  Handle<Slider> _progress;
  std::string _format = "Green Hollow {0}-{1}";
  int32_t _stagesOfWorld = 10, _firstStage = 26;
  FIELDS(_name, _progress, _format, _stagesOfWorld, _firstStage)

protected:
  void Start() override;
};

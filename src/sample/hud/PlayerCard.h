#pragma once
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"

/// The player's level, and how far the next one is.
class PlayerCard : public Component {
  Handle<Text> _level;
  Handle<Slider> _experience;
  int32_t _firstLevel = 24;
  int32_t _monstersForLevel = 90;
  FIELDS(_level, _experience, _firstLevel, _monstersForLevel)

protected:
  void Start() override;

private:
  void Show();
  int32_t _fallen = 58;  // of those that the present level takes
};

#pragma once
#include "engine/core/ContentName.h"
#include "sample/sounds/SoundBox.h"

/// Is heard whenever its node appears: a part of effects, missiles and windows.
class ShownSound : public Component {
  SoundName _sound;
  float _volume = 1;
  FIELDS(_sound, _volume)

protected:
  void OnEnable() override { SoundBox::Play(_sound, _volume); }
};

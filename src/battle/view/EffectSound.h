#pragma once
#include "base/sound/SoundExtension.h"
#include "battle/root/BattleSound.h"
#include "engine/scene/Component.h"

/// The sound of an effect: it plays whenever that appears.
class EffectSound : public Component {
  SoundName _sound;
  FIELDS(_sound)

private:
  void OnEnable() override { SoundExtension::PlayBattleSe(_sound, 0.7f); }
};

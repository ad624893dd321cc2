#pragma once
#include "base/sound/SoundExtension.h"

// The sounds of the field, which are quieter while a menu covers it.
namespace SoundExtension {
void PlayBattleSe(const std::string& name, float volume = 1);
/// Behind a menu it plays once instead.
void PlayBattleSeLoop(const std::string& name, float volume = 1);
}  // namespace SoundExtension

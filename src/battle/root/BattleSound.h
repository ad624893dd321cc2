#pragma once
#include "base/sound/SoundExtension.h"

// The sounds of the field, which are quieter while a menu covers it.
namespace SoundExtension {
void PlayBattleSe(const std::string& name, float volume = 1);
/// Behind a menu it plays once instead.
void PlayBattleSeLoop(const std::string& name, float volume = 1);
/// For loops that play when a menu opens or closes, or the fight is halted: then they are silent.
void FitBattleLoops();
}  // namespace SoundExtension

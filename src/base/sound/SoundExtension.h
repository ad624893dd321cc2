#pragma once
#include "base/App.h"
#include "base/sound/SoundManager.h"

/// The interface's sounds at their full volume. The battle adds its own routines to the namespace.
namespace SoundExtension {
inline void Play(SE se) { App::Sound()->PlaySe(se); }
inline void PlayLoop(SE se) { App::Sound()->PlaySeLoop(ToText(se)); }
inline void Stop(SE se) { App::Sound()->StopSe(ToText(se)); }
}  // namespace SoundExtension

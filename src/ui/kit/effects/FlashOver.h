#pragma once
#include <optional>

#include "engine/core/Tween.h"
#include "engine/ui/widgets/Image.h"

/// Lights an overlay up and lets it fade, in place of the flash that is running.
void FlashOver(const Handle<Image>& overlay, std::optional<Tween>& running);

#pragma once
#include "engine/core/Ref.h"
#include "engine/ui/paint/Sprite.h"

/// A sprite of a picture as it is now, whatever is drawn into that later.
Ref<Sprite> SpriteCopy(const Texture& picture);

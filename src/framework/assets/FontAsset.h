#pragma once
#include "engine/core/Object.h"
#include "engine/ui/text/Fonts.h"

/// A font as loaders give it: "Font/Kor". Its file holds the name under which the engine knows it.
struct FontAsset : Object {
  explicit FontAsset(Font font) : Value(font) {}
  Font Value;
};

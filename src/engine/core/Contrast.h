#pragma once
#include "engine/core/Color.h"

/// How well one colour can be told from the other: 1 for the same, 21 for black on white. Words need 4.5.
float Contrast(Color one, Color other);
inline constexpr float LeastContrast = 4.5f;

/// The colour itself where words in it can be read on the ground, else the nearest to it that is dark or light enough.
Color LegibleOn(Color ground, Color words);

#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Ref.h"
#include "engine/core/Vector.h"
#include "engine/render/gpu/Texture.h"

/// The forms of particles, drawn by code in the manner of the toys: plain areas, the solid ones with a dark edge. They
/// are white, so that an effect can dye them, and share one texture, so that all effects can share a call.
ENUM(ParticleForm, Dot, Ring, Glow, Square, Star, Spark, Puff, Flame, Cross, Heart, Leaf, Drop, Shard, Slash, Wave,
     Bolt)

/// What repeats along a line.
ENUM(LineForm, Plain, Soft, Beam, Dashes, Arrows)

struct EffectArt {
  static const Texture& Particles();
  static Rect FrameOf(ParticleForm form);
  static const Texture& Line(LineForm form);
};

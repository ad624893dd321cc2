/*
 * Mixes clock and entropy, so that sources made within one tick can differ.
 */
#include "framework/util/SeedRandom.h"

#include "engine/core/DateTime.h"
#include "engine/core/Entropy.h"

void SeedRandom::ResetByTime() { Reset(int32_t(DateTime::UtcNow().Ticks()) - int32_t(Entropy::Next())); }

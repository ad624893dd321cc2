#include "framework/util/SeedRandom.h"

#include <cstring>

#include "engine/core/DateTime.h"
#include "engine/data/Ciphers.h"

void SeedRandom::ResetByTime() {
  int32_t noise;
  std::memcpy(&noise, Ciphers::RandomBytes(sizeof noise).data(), sizeof noise);
  Reset(int32_t(DateTime::Now().Ticks()) - noise);
}

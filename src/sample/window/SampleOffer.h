/*
 * Carries what one card of the carousel shows, as plain values.
 */
#pragma once
#include <string>

#include "engine/core/Color.h"

struct SampleOffer {
  std::string Name, Icon, Price;
  Color Ground;
};

#pragma once
#include <string>
#include <vector>

#include "tools/driver/Driver.h"

/// Where the tour goes on by trying every button, and what has to come first.
struct Station {
  const char* Name;
  Driver::Step Prepare;           ///< Days that pass, riches that are given; null for none.
  std::vector<std::string> Taps;  ///< From the free main screen.
};

/// One player's life, and all stations on its way.
struct Leg {
  Driver::Step Start;
  std::vector<Station> Stations;
};

std::vector<Leg> AllLegs();

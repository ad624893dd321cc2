#pragma once
#include <string>
#include <vector>

#include "tools/driver/Driver.h"

/// A place from which the tour goes on by trying every button, and what has to come first.
struct Station {
  const char* Name;
  Driver::Step Prepare;           ///< Days that pass, riches that are given; null for none.
  std::vector<std::string> Taps;  ///< From the free main screen.
  bool IsRicher = false;          ///< What was refused before may now be granted.
};

/// Of one player's life.
std::vector<Station> AllStations();

#pragma once
#include <string>

#include "tools/testplayer/Journey.h"

/// The journey as a picture in SVG: stage, power and each currency over the days of play.
std::string PlotOf(const Journey& journey);

#pragma once
#include <string>

#include "tools/testplayer/Journey.h"

/// The journey as tables for readers of Markdown: what was aimed at and what came, each day, what was new, where it
/// took longest, and what became of each currency.
std::string TableOf(const Journey& journey);
/// A line for each thing that came later than a newcomer should have to wait for it.
std::string MissedFirstAimsOf(const Journey& journey);

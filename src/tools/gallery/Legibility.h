#pragma once
#include <string>
#include <vector>

class Driver;

/// What can't be read or touched at arm's length in the topmost window, each once, also where its tabs and lists hide
/// it at first: a text below 26 units; a control below 100; a text that something covers in part, or that stands out
/// too little from its outline or, where it has none that carries it, from what lies below it. The game needs pictures,
/// and another tab may be open afterwards.
std::vector<std::string> LegibilityFaults(Driver& game);

#pragma once
#include <string>
#include <vector>

class Driver;

/// What can't be read or touched at arm's length in the topmost window, each once: a text below 26 units; a control
/// below 100; a text that stands out too little from its outline or, where it has none, from what lies below it. The
/// game needs pictures; the texts are hidden afterwards.
std::vector<std::string> LegibilityFaults(Driver& game);

#pragma once
#include <set>
#include <string>
#include <vector>

class Screen;

/// What a player would see to be wrong, each once: a text that overflows its box, the row or column around it or the
/// screen; a key in place of its text; an icon that doesn't exist; a control off the screen, or under another one.
std::vector<std::string> ScreenFaults(const Screen& screen, const std::set<std::string>& missingKeys);

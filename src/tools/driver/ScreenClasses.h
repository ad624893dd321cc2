#pragma once
#include <string>
#include <vector>

class Component;

/// The registered classes that have a window, a panel or a scene of their name: whatever a player may get to see.
std::vector<std::string> ScreenClasses();

std::string ClassOf(const Component& component);

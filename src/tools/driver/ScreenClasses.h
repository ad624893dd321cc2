#pragma once
#include <map>
#include <string>
#include <vector>

class Component;

/// The registered classes that have a window, a panel or a scene of their name: whatever a player may get to see.
std::vector<std::string> ScreenClasses();

/// Those that no player gets to see, by the reason. The gallery opens them all the same.
const std::map<std::string, std::vector<std::string>>& ClassesWithoutWayIn();

std::string ClassOf(const Component& component);

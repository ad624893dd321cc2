#pragma once
#include <vector>

#include "engine/core/Vector.h"

class Node;

/// Which of the gauges that float over figures show, and where.
namespace GaugeLayout {
/// In each frame. The opponent's gauge never lies over that of the player's hero. Of all others as many show as have
/// room beside each other and the heroes: first those of enemies with special skills, then of who was struck last.
/// Answers what both heroes and their gauges cover, in pixels.
std::vector<Rect> Arrange(const Node& enemies, const Node& companions);
}  // namespace GaugeLayout

#include "battle/view/AudienceTurn.h"

#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/core/Time.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

void AudienceTurn::Awake() { _gaze = GetNode().Find("gaze"); }

void AudienceTurn::LateUpdate() {
  constexpr float clearlyAside = 0.25f;  // or who walks straight up would flip from side to side
  const Vec3 heading = GetNode().Parent()->Forward();
  if (std::abs(heading.x) > clearlyAside) _side = heading.x > 0 ? 1 : -1;

  // In a window's 3D view the player turns the model, and may well want to see its back.
  static const auto shownInWindow = Layers::Index("UICharacter");
  const bool isFree = GetNode().Layer() == shownInWindow || heading.z < -0.9f;
  const float angle = glm::degrees(std::atan2(heading.x, heading.z)) * _side;
  auto follow = [&](float turn, float least) {
    return MoveTowards(turn, isFree ? 0 : std::max(0.f, least - angle) * _side, _turnSpeed * Time::Delta());
  };
  _bodyTurn = follow(_bodyTurn, _leastOfBody);
  _faceTurn = follow(_faceTurn, _leastOfFace);
  GetNode().SetLocalRotation(AngleAxis(_bodyTurn, Up));
  if (_gaze) _gaze->SetLocalRotation(AngleAxis(_faceTurn - _bodyTurn, Up));
}

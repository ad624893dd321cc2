/*
 * Turns only the figure's node, after the frame's other updates, so the fighter's own direction
 * stays as it is.
 */
#include "sample/battle/StageTurn.h"

#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/core/Time.h"
#include "sample/battle/Fighter.h"

void StageTurn::LateUpdate() {
  constexpr float clearlyAside = 0.25f;
  const Vec3 view = GetNode().Forward();
  // Near the middle the last side is kept, or the figure would swing to and fro.
  if (std::abs(view.x) > clearlyAside) _side = view.x > 0 ? 1 : -1;

  const float angle = glm::degrees(std::atan2(view.x, view.z)) * _side;  // from the way into the picture to that side
  // A view straight into the picture is turned by 110 degrees, one already 30 degrees aside by 80.
  const float wanted = view.z > 0 && angle < _least ? (_least - angle) * _side : 0;
  _turn = MoveTowards(_turn, wanted, _turnSpeed * Time::Delta());
  Get<Fighter>()->Figure().GetNode().SetLocalRotation(AngleAxis(_turn, Up));
}

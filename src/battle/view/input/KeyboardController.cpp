/*
 * Reads the keys once a frame and sends what a stick would: input at full power while a direction
 * is held, and a release when it ends.
 */
#include "battle/view/input/KeyboardController.h"

#include "engine/core/FrameLoop.h"
#include "engine/ui/input/Keys.h"

void KeyboardController::Start() {
  _currentDirection = Vec3(0);
  _disposable = EveryFrame().Subscribe([this] { Read(); });
}

void KeyboardController::Stop() {
  _subjectRelease.Send(_currentDirection);
  _disposable.Dispose();
}

void KeyboardController::Read() {
  constexpr std::pair<std::string_view, Vec2> keys[]{{"W", {0, 1}}, {"S", {0, -1}}, {"A", {-1, 0}}, {"D", {1, 0}}};
  Vec2 direction(0);
  for (auto& [key, way] : keys) {
    if (!Keys::IsHeld(key)) continue;
    direction += way;
    // The first held key in the table's order wins: W before S, then A, then D. Without this,
    // opposite keys cancel out.
    if (_isDirection4) break;
  }
  // Remembers the last frame's direction, so letting go sends one release and not one in each idle
  // frame.
  bool wasSteering = std::exchange(_currentDirection, Vec3(direction, 0)) != Vec3(0);

  if (Keys::IsHeld("Space")) _subjectDouble.Send();
  if (direction != Vec2(0)) {
    _subjectInput.Send({1, direction, Vec2(0)});
  } else if (wasSteering) {
    _subjectRelease.Send(_currentDirection);
  }
}

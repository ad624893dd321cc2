#pragma once
#include "battle/ai/NcAction.h"
#include "engine/physics/ContactListener.h"

/// A task that walks its character, a step each frame, and may end by bumping into things. Speeds are rates of the
/// character's own.
class NcMoveBase : public NcAction {
public:
  bool IsStopByObstacle = false;
  int32_t StopByObstacle = 0;  ///< The bump that ends it; one at least.
  bool MoveAnimation = true, LookAtDirection = true;
  FIELDS(IsStopByObstacle, StopByObstacle, MoveAnimation, LookAtDirection)

protected:
  /// Starts to count bumps.
  void OnExecute() override;
  /// Halts the character, and gives its run the normal pace again.
  void OnStop() override;
  /// A bump that didn't end the task; one in a frame at most.
  virtual void OnCollisionObstacle(const Collision& contact) {}

  void Move(Vec3 direction, float speedRate) { Agent().Move(direction, speedRate, LookAtDirection, MoveAnimation); }

private:
  void OnContact(const Collision& contact);

  int32_t _bumps = 0;
  int64_t _frameOfLastBump = -1;
  bool _checkStopByObstacle = false;  // from 0.2 seconds into the first run that lasts so long
};

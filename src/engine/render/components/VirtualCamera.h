#pragma once
#include "engine/scene/Node.h"

/// What a camera shows: the place, the way of looking and the size of the picture.
struct CameraShot {
  Vec3 Position{0, 0, 0};
  Quat Rotation{1, 0, 0, 0};
  float Size = 5;
};

/// A way to look at the scene, which a CameraRig takes while it is the highest of those that are active. It looks along
/// its node's forward axis, or at something, and keeps what it follows at one place of the picture.
class VirtualCamera : public Component {
public:
  int32_t Priority = 10;
  Maybe<Node> Follow, LookAt;
  float Below = 0;       ///< How far beneath the picture's middle that is, in heights of the picture.
  float Damping = 0.3f;  ///< Seconds that it lags behind what it follows.
  /// Distance to what it follows. An orthographic picture doesn't change with the distance, so the rig turns this into
  /// size: at BaseDistance the picture has the size Size, at half of it half that.
  float Distance = 20, BaseDistance = 20;
  float Size = 11;  ///< Half the height seen.
  float Shake = 0;  ///< Strength of the noise on the picture; 1 moves it by a tenth of a unit.
  float ShakeSpeed = 12;
  FIELDS(Priority, Follow, LookAt, Below, Damping, Distance, BaseDistance, Size, Shake, ShakeSpeed)

  /// Goes on by these seconds.
  CameraShot Step(float seconds);
  /// Forgets the lag: the next picture has what it follows in its place.
  void Snap() { _hasFocus = false; }

protected:
  void OnEnable() override;
  void OnDisable() override;

private:
  Vec3 _focus{0, 0, 0};
  float _time = 0;
  bool _hasFocus = false;
};

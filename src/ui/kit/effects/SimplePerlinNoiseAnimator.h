#pragma once
#include "engine/scene/Component.h"

ENUM(LoopType, None, Loop, Pingpong)

/// Lets a node wobble about its place and size, to which it returns whenever it stops.
class SimplePerlinNoiseAnimator : public Component {
public:
  void Play();
  void Stop();
  /// Depth never moves.
  static Vec3 GeneratePerlinVector(Vec3 amplitude, float progress, float key);

protected:
  void OnEnable() override;
  void OnDisable() override { Stop(); }
  void Update() override;

private:
  bool _isPlay = false;
  float _time = 0, _direction = 1, _positionKey = 0, _scaleKey = 0;
  Vec3 _tempScale{1}, _tempPosition{0};  // at rest

  Maybe<Node> _target;           // its own node, unless set
  Vec3 _scale{0}, _position{1};  // how far each wobbles
  float _interval = 1;           // seconds of one run
  LoopType _loop = LoopType::Loop;
  bool _autoPlay = true;
  FIELDS(_target, _scale, _position, _interval, _loop, _autoPlay)
};

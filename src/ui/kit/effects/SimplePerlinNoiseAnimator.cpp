/*
 * Moves and scales a node by Perlin noise around a rest pose that Play records and Stop puts back.
 * Enabling the component may start it and disabling stops it, while Update advances the time that
 * picks the place in the noise.
 */
#include "ui/kit/effects/SimplePerlinNoiseAnimator.h"

#include "engine/core/Noise.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

void SimplePerlinNoiseAnimator::OnEnable() {
  if (_autoPlay) Play();
}

void SimplePerlinNoiseAnimator::Play() {
  // Puts a running node back at rest first; otherwise its wobbled pose would be recorded as the
  // new rest pose.
  Stop();
  if (!_target) _target = &GetNode();
  _isPlay = true;
  _direction = 1;
  _time = 0;
  _positionKey = 10 * Random::Shared().Range(0.0f, 1.0f);
  _scaleKey = 10 * Random::Shared().Range(0.0f, 1.0f);
  _tempPosition = _target->LocalPosition();
  _tempScale = _target->LocalScale();
}

void SimplePerlinNoiseAnimator::Stop() {
  // Does nothing unless it was playing, so a second Stop can't pull the node back to an outdated
  // pose.
  if (!std::exchange(_isPlay, false) || !_target) return;
  _target->SetLocalPosition(_tempPosition);
  _target->SetLocalScale(_tempScale);
}

void SimplePerlinNoiseAnimator::Update() {
  if (!_isPlay) return;
  _time += Time::Delta() * _direction;
  // One run covers 10 units of noise: with an interval of 2 seconds, 0.5 seconds give 2.5.
  const float progress = _time / _interval * 10;
  _target->SetLocalPosition(_tempPosition + GeneratePerlinVector(_position, progress, _positionKey));
  _target->SetLocalScale(_tempScale + GeneratePerlinVector(_scale, progress, _scaleKey));

  const bool isForward = _direction > 0;
  if (isForward ? _time <= _interval : _time >= 0) return;
  switch (_loop) {
    case LoopType::None: return Stop();
    case LoopType::Loop: _time = isForward ? 0 : _interval; break;
    case LoopType::Pingpong:
      // Turning round at the end walks the same noise backwards without a jump, whereas Loop goes
      // from 10 straight to 0.
      _time = isForward ? _interval : 0;
      _direction = -_direction;
      break;
  }
}

Vec3 SimplePerlinNoiseAnimator::GeneratePerlinVector(Vec3 amplitude, float progress, float key) {
  // Half is taken off so that noise of 0.5 means rest: an amplitude of 4 and noise of 0.75 give an
  // offset of 1.
  return {amplitude.x * (PerlinNoise(progress, key) - 0.5f), amplitude.y * (PerlinNoise(progress, 0.5f * key) - 0.5f),
          0};
}

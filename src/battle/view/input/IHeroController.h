#pragma once
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

/// How the stick is pushed.
struct InputInfo {
  InputInfo() = default;
  InputInfo(float power, Vec2 direction, Vec2 startPosition);

  float Power = 0;        ///< From 0 to 1.
  Vec2 Direction{0};      ///< On the screen, y up; of length 1, or zero.
  Vec2 StartPosition{0};  ///< The pixel on which the finger went down.
};

/// What the player steers the hero with.
class IHeroController : public Object {
public:
  /// In each frame in which the stick is held.
  Observable<InputInfo>& OnInput() { return _subjectInput; }
  /// With the pixel at which the finger lifted.
  Observable<Vec3>& OnRelease() { return _subjectRelease; }
  Observable<>& OnDoubleTouch() { return _subjectDouble; }

  virtual void Start() = 0;
  virtual void Stop() = 0;
  /// Directions keep to the axes.
  void Direction4Only(bool on) { _isDirection4 = on; }

protected:
  Subject<InputInfo> _subjectInput;
  Subject<Vec3> _subjectRelease;
  Subject<> _subjectDouble;
  bool _isDirection4 = false;
};

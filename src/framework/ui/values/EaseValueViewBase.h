#pragma once
#include "engine/core/Easing.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

/// Shows a number that doesn't jump: each new value is reached over a short time of the real clock, also where there is
/// a new one in each frame.
class EaseValueViewBase : public Component {
public:
  /// The one that shows now.
  double Value() const { return _currentValue; }
  void SetValue(double value);
  /// At once; `OnComplete` isn't told.
  void SetImmediateValue(double value);
  /// A value has been reached. One that was replaced on the way never is.
  Observable<>& OnComplete() { return _subjectComplete; }
  FIELDS(_ease, _easeDuration)

protected:
  void Awake() override { Show(_currentValue); }
  virtual void Show(double value) = 0;

private:
  void Glide();
  void Stop();
  void Change(double value);

  Easing _ease = Easing::Linear;
  float _easeDuration = 0.2f;
  double _currentValue = 0;  // money goes beyond what a float can count
  double _start = 0, _aim = 0;
  float _seconds = 0;  // since the start
  bool _isGliding = false;
  Subscription _glide;
  Subject<> _subjectComplete;
};

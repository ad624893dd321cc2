#pragma once
#include <optional>

#include "engine/core/Subject.h"
#include "engine/core/Tween.h"
#include "engine/scene/Component.h"

/// Shows a number that doesn't jump: each new value is reached over a short time of the real clock.
class EaseValueViewBase : public Component {
public:
  /// The one that shows now.
  float Value() const { return _currentValue; }
  void SetValue(float value);
  /// At once; `OnComplete` isn't told.
  void SetImmediateValue(float value);
  /// A value has been reached. One that was replaced on the way never is.
  Observable<>& OnComplete() { return _subjectComplete; }
  FIELDS(_ease, _easeDuration)

protected:
  void Awake() override { Show(_currentValue); }
  virtual void Show(float value) = 0;

private:
  void Change(float value);

  Easing _ease = Easing::Linear;
  float _easeDuration = 0.2f;
  float _currentValue = 0;
  std::optional<Tween> _tween;
  Subject<> _subjectComplete;
};

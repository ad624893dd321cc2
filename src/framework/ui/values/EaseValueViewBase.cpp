#include "framework/ui/values/EaseValueViewBase.h"

void EaseValueViewBase::SetValue(float value) {
  if (_tween) _tween->Kill();
  _tween = Tween::To(this, [this] { return _currentValue; }, value, _easeDuration, [this](float v) { Change(v); });
  _tween->Ease(_ease).On(Clock::Real).OnEnd([this] { _subjectComplete.Send(); });
}

void EaseValueViewBase::SetImmediateValue(float value) {
  if (_tween) _tween->Kill();
  Change(value);
}

void EaseValueViewBase::Change(float value) {
  if (std::exchange(_currentValue, value) != value) Show(value);
}

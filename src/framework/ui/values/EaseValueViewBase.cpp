#include "framework/ui/values/EaseValueViewBase.h"

void EaseValueViewBase::SetValue(double value) {
  if (_tween) _tween->Kill();
  _tween = Tween::To(this, [this] { return _currentValue; }, value, _easeDuration, [this](double v) { Change(v); });
  _tween->Ease(_ease).On(Clock::Real).OnEnd([this] { _subjectComplete.Send(); });
}

void EaseValueViewBase::SetImmediateValue(double value) {
  if (_tween) _tween->Kill();
  Change(value);
}

void EaseValueViewBase::Change(double value) {
  if (std::exchange(_currentValue, value) != value) Show(value);
}

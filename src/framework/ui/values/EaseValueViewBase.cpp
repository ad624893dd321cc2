/*
 * Glides from the value shown to the aim through one subscription, which a change of aim on the
 * way goes on using.
 */
#include "framework/ui/values/EaseValueViewBase.h"

#include "engine/core/Waits.h"

void EaseValueViewBase::SetValue(double value) {
  if (_isGliding && value == _aim) return;
  _start = _currentValue;
  _aim = value;
  _seconds = 0;
  if (std::exchange(_isGliding, true)) return;
  _glide = Interval(0, Clock::Real).Subscribe(this, [this](int64_t) { Glide(); });
}

void EaseValueViewBase::SetImmediateValue(double value) {
  Stop();
  Change(value);
}

void EaseValueViewBase::Glide() {
  _seconds += Time::Delta(Clock::Real);
  if (_seconds < _easeDuration)
    return Change(_start + (_aim - _start) * double(::Ease(_ease, _seconds / _easeDuration)));
  // Ended before the news goes out, so that a handler that sets a new value starts a glide that
  // stays.
  Stop();
  Change(_aim);
  _subjectComplete.Send();
}

void EaseValueViewBase::Stop() {
  _isGliding = false;
  _glide.Dispose();
}

void EaseValueViewBase::Change(double value) {
  if (std::exchange(_currentValue, value) != value) Show(value);
}

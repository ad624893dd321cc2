/*
 * Runs a tween from the number now shown to the new one; the first number appears at once.
 */
#include "sample/hud/CountingNumber.h"

#include "engine/core/Format.h"

void CountingNumber::Show(int64_t value) {
  // Two tweens would write in turn.
  if (_counting) _counting->Kill();
  if (_shown < 0) return Write(value);
  _counting = Tween(this, _seconds, [=, this, from = _shown](float way) {
                // Halfway from 100 to 200 it shows 150; the end writes the value itself, free of
                // rounding.
                Write(way == 1 ? value : from + int64_t(double(value - from) * way));
              }).On(Clock::Real);
}

void CountingNumber::Write(int64_t value) {
  if (value == _shown) return;
  _shown = value;
  Get<Text>()->SetText(Format(_format, value));
}

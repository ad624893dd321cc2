/*
 * Computes the easing curves. Each family has one "in" function, from which `Out` and `InOut`
 * derive the other forms by mirroring, and `Ease` picks the combination. `t` isn't clamped here;
 * only the exponential and elastic curves treat values beyond their ends apart.
 */
#include "engine/core/Easing.h"

#include <cmath>
#include <numbers>

namespace {
constexpr float pi = std::numbers::pi_v<float>;
constexpr float overshoot = 1.70158f;

// `n` has to be at least 1, since it is lowered before it is tested.
float Power(float t, int n) {
  float result = t;
  while (--n) result *= t;
  return result;
}

// The formula alone would start at 1/1024 instead of 0.
float Expo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float Sine(float t) { return 1 - std::cos(t * pi / 2); }
float Back(float t) { return t * t * ((overshoot + 1) * t - overshoot); }
float Elastic(float t) {
  if (t <= 0 || t >= 1) return t;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
}

float Bounce(float t) {
  // The arcs below describe the "out" form, so time is turned round here and the result below. At
  // 0.5 the second arc gives 0.015625 + 0.75, and the result is 0.234375.
  t = 1 - t;
  constexpr float steep = 7.5625f, width = 2.75f;
  float offset = t < 1 / width ? 0 : t < 2 / width ? 1.5f : t < 2.5f / width ? 2.25f : 2.625f;
  float floor = t < 1 / width ? 0 : t < 2 / width ? 0.75f : t < 2.5f / width ? 0.9375f : 0.984375f;
  t -= offset / width;
  return 1 - (steep * t * t + floor);
}

// Each kind is given by its "in" form; "out" is the same backwards, "in-out" one after the other.
template <class Curve>
float Out(Curve in, float t) {
  // The quadratic curve at 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
  return 1 - in(1 - t);
}
template <class Curve>
float InOut(Curve in, float t) {
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
template <int n>
float PowerOf(float t) {
  return Power(t, n);
}
// `InOut` halves the height of a curve; the larger overshoot makes up for some of that.
float WideBack(float t) {
  constexpr float wide = overshoot * 1.525f;
  return t * t * ((wide + 1) * t - wide);
}
}  // namespace

float Ease(Easing easing, float t) {
  switch (easing) {
    case Easing::Linear: return t;
    case Easing::InQuad: return Power(t, 2);
    case Easing::OutQuad: return Out(PowerOf<2>, t);
    case Easing::InOutQuad: return InOut(PowerOf<2>, t);
    case Easing::InCubic: return Power(t, 3);
    case Easing::OutCubic: return Out(PowerOf<3>, t);
    case Easing::InOutCubic: return InOut(PowerOf<3>, t);
    case Easing::InQuart: return Power(t, 4);
    case Easing::OutQuart: return Out(PowerOf<4>, t);
    case Easing::InOutQuart: return InOut(PowerOf<4>, t);
    case Easing::InSine: return Sine(t);
    case Easing::OutSine: return Out(Sine, t);
    case Easing::InOutSine: return InOut(Sine, t);
    case Easing::InExpo: return Expo(t);
    case Easing::OutExpo: return Out(Expo, t);
    case Easing::InOutExpo: return InOut(Expo, t);
    case Easing::InBack: return Back(t);
    case Easing::OutBack: return Out(Back, t);
    case Easing::InOutBack: return InOut(WideBack, t);
    case Easing::InElastic: return Elastic(t);
    case Easing::OutElastic: return Out(Elastic, t);
    case Easing::InBounce: return Bounce(t);
    case Easing::OutBounce: return Out(Bounce, t);
    case Easing::InOutBounce: return InOut(Bounce, t);
  }
  return t;
}

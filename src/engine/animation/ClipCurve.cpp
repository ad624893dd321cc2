/*
 * Turns a clip's keys into cubic pieces once, so that a sample takes only a search and a
 * polynomial. The pieces stand in the order of their starts. A constant one from minus infinity
 * comes first and a constant one from the last key on comes last, so At finds a piece for times
 * outside the keys too.
 */
#include "engine/animation/ClipCurve.h"

#include <cmath>

namespace {
/// The slope at a key between its neighbours. It is flat where the key is a peak, and never so steep that the curve
/// would leave the room between two keys.
float Slope(float before, float after, float timeBefore, float timeAfter) {
  if (before * after <= 0) return 0;
  // This is a weighted harmonic mean, which leans to the flatter side: with equal times, slopes 1
  // and 3 give 1.5, not 2.
  float a = 2 * timeAfter + timeBefore, b = timeAfter + 2 * timeBefore;
  return (a + b) / (a / before + b / after);
}

Vec4 SlopeAt(const std::vector<ClipKey>& keys, size_t i, bool isLoop) {
  size_t last = keys.size() - 1;
  if (last == 0) return Vec4(0);
  const ClipKey *from = nullptr, *to = nullptr;  // the spans before and after, by the keys that begin them
  if (i > 0) from = &keys[i - 1];
  if (i < last) to = &keys[i];
  if (isLoop && !from) from = &keys[last - 1];
  if (isLoop && !to) to = &keys[0];
  if (!from || !to) return Vec4(0);

  float timeBefore = from[1].Time - from->Time, timeAfter = to[1].Time - to->Time;
  if (timeBefore <= 0 || timeAfter <= 0) return Vec4(0);
  Vec4 before = (from[1].Value - from->Value) / timeBefore, after = (to[1].Value - to->Value) / timeAfter, slope;
  for (int part = 0; part < 4; ++part) slope[part] = Slope(before[part], after[part], timeBefore, timeAfter);
  return slope;
}
}  // namespace

ClipCurve::ClipCurve(const std::vector<ClipKey>& keys, bool isLoop) {
  const Vec4 none(0);
  if (keys.empty()) return;
  _spans.push_back({-INFINITY, 0, false, {}, keys[0].Value, none, none, none});
  for (size_t i = 1; i < keys.size(); ++i) {
    const ClipKey &from = keys[i - 1], &to = keys[i];
    float seconds = to.Time - from.Time;
    // Two keys at one time make a jump: they get no span, and the next span starts from the later
    // key.
    if (seconds <= 0) continue;
    Vec4 way = to.Value - from.Value;
    Span span{from.Time, 1 / seconds, false, to.Ease, from.Value, none, none, none};
    if (to.Reached == ClipKey::Way::Smooth) {
      // Slopes are per second but t runs from 0 to 1, hence the factor. With both slopes 0 and a
      // way of 1, the cubic is 3t² - 2t³.
      Vec4 out = SlopeAt(keys, i - 1, isLoop) * seconds, in = SlopeAt(keys, i, isLoop) * seconds;
      span.C1 = out;
      span.C2 = 3.0f * way - 2.0f * out - in;
      span.C3 = out + in - 2.0f * way;
    } else if (to.Reached == ClipKey::Way::Eased) {
      span.IsEased = to.Ease != Easing::Linear;
      span.C1 = way;
    }
    _spans.push_back(span);
  }
  _spans.push_back({keys.back().Time, 0, false, {}, keys.back().Value, none, none, none});
}

Vec4 ClipCurve::At(float time) const {
  if (_spans.empty()) return Vec4(0);
  const Span* span = &_spans.back();
  while (span->Start > time) --span;
  // The constant ends have no rate; from a start at minus infinity, t would not be a number.
  if (span->PerSecond == 0) return span->C0;
  float t = (time - span->Start) * span->PerSecond;
  if (span->IsEased) t = Ease(span->Ease, t);
  return span->C0 + t * (span->C1 + t * (span->C2 + t * span->C3));
}

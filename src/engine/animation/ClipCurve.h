#pragma once
#include <vector>

#include "engine/core/Easing.h"
#include "engine/core/Vector.h"

/// A value at a moment, and how it is reached from the one before.
struct ClipKey {
  enum class Way {
    Smooth,  ///< On a curve through all keys around, which never goes beyond a key.
    Step,    ///< The value before stays until this moment.
    Eased
  };

  float Time = 0;
  Vec4 Value{0};
  Way Reached = Way::Smooth;
  Easing Ease = Easing::Linear;
};

/// One to four numbers that change over the time of a clip.
class ClipCurve {
public:
  ClipCurve() = default;
  /// The keys stand in the order of their times. In a loop, the curve goes on smoothly from its end to its start.
  ClipCurve(const std::vector<ClipKey>& keys, bool isLoop);

  /// The first value holds before the first key, the last one after the last.
  Vec4 At(float time) const;

private:
  /// Between two keys every number is a cubic of the part of the way; the easings that are none change that part first.
  struct Span {
    float Start, PerSecond;
    bool IsEased;
    Easing Ease;
    Vec4 C0, C1, C2, C3;
  };
  std::vector<Span> _spans;
};

#pragma once
#include <cmath>

#include "engine/core/Enum.h"

/// How a condition compares what it measures with what it wants. Any other value is fulfilled by everything.
ENUM(Comparison, EqualTo, GreaterThan, LessThan, GreaterOrEqualTo, LessOrEqualTo)

inline bool Compare(Comparison comparison, int32_t measured, int32_t wanted) {
  switch (comparison) {
    case Comparison::EqualTo: return measured == wanted;
    case Comparison::GreaterThan: return measured > wanted;
    case Comparison::LessThan: return measured < wanted;
    case Comparison::GreaterOrEqualTo: return measured >= wanted;
    case Comparison::LessOrEqualTo: return measured <= wanted;
  }
  return true;
}

/// Equal are numbers that differ by no more than the tolerance; it plays no part in the other comparisons.
inline bool Compare(Comparison comparison, float measured, float wanted, float tolerance) {
  switch (comparison) {
    case Comparison::EqualTo: return std::abs(measured - wanted) <= tolerance;
    case Comparison::GreaterThan: return measured > wanted;
    case Comparison::LessThan: return measured < wanted;
    case Comparison::GreaterOrEqualTo: return measured >= wanted;
    case Comparison::LessOrEqualTo: return measured <= wanted;
  }
  return true;
}

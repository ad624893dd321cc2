/*
 * Takes digits off the low end and puts each in front: 407 gives 7, then 0 7, then 4 0 7.
 */
#include "framework/util/MathUtility.h"

#include <stdexcept>

std::vector<int32_t> MathUtility::SplitDigits(int32_t number) {
  if (number < 0) throw std::invalid_argument("a negative number has no digits to split");
  std::vector<int32_t> digits;
  for (; number > 0; number /= 10) digits.insert(digits.begin(), number % 10);
  return digits;
}

#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/List.h"

/// How the game's numbers grow, and how texts of tables are read. All steps are single-precision; results round halves
/// to even. Higher layers add routines of other topics to the namespace.
namespace ProjectUtil {
/// The curve of all levelled values: from `min` at `startLevel` to `max` at `levelmax` with exponent `pow`, and on
/// beyond it; all times `rate`. Below `startLevel`, or without a `levelmax`, it is `min`.
int32_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int32_t min, int32_t max, float pow,
                       float rate);
int32_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max, float pow,
                       float rate);
int64_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int64_t min, int64_t max, float pow,
                       float rate);
float GetLevelDesignFloat(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max, float pow,
                          float rate);

inline int64_t GetLevelDesignLong(int32_t startLevel, int32_t level, int32_t levelmax, int64_t min, int64_t max,
                                  float pow, float rate) {
  return GetLevelDesign(startLevel, level, levelmax, min, max, pow, rate);
}

/// Up to half of `randomDegree` below or above `base`, the upper end left out.
int32_t GetRandom(int32_t base, int32_t randomDegree);

/// What a roll in thousandths means between two bounds; the default where nothing was rolled (0), and
/// for a row without bounds: every drawn ability carries a roll, whether or not its value varies.
int32_t GetSkillValue(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue);
float GetSkillValueFloat(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue);

/// The texts between separators, without empty ones.
List<std::string> GetStringToSplitValue(std::string_view text, char separator);
/// "1.2.3" is 102003; parts that are no number count 0. A text without a point is 0.
int32_t GetVersionToInt(std::string_view version);

/// "#RRGGBBAA" of a grade of equipment.
const char* GetGradeColorString(int32_t grade);
/// Runs to and fro over `length` places, of which there are at least 2: 0 1 2 3 2 1 0 1 …
int32_t GetPingPongIndex(int32_t i, int32_t length);

/// Texts of tables write a slash as "//" and a line break as "\n".
std::string CheckString(std::string_view text);
}  // namespace ProjectUtil

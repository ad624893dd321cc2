#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// How the game's numbers grow, and how texts of tables are read. All steps are single-precision; results round halves
/// to even.
struct ProjectUtil {
  /// The curve of all levelled values: from `min` at `startLevel` to `max` at `levelmax` with exponent `pow`, and on
  /// beyond it; all times `rate`. Below `startLevel`, or without a `levelmax`, it is `min`.
  static int32_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int32_t min, int32_t max,
                                float pow, float rate);
  static int32_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max, float pow,
                                float rate);
  static int64_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int64_t min, int64_t max,
                                float pow, float rate);
  static float GetLevelDesignFloat(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max, float pow,
                                   float rate);

  /// What a roll in thousandths means between two bounds; the default where nothing was rolled (0).
  static int32_t GetSkillValue(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue);
  static float GetSkillValueFloat(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue);

  /// Texts of tables write a slash as "//" and a line break as "\n".
  static std::string CheckString(std::string_view text);
};

#include "master/ProjectUtil.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Numbers.h"

namespace {
/// How far along the curve a level is: 0 at the start, 1 at `levelmax`.
float GrowthAt(int32_t startLevel, int32_t level, int32_t levelmax, float pow) {
  if (level <= startLevel || levelmax == 0) return 0;
  return std::pow(float(level - startLevel) / float(levelmax - startLevel), pow);
}

void ReplaceAll(std::string& text, std::string_view old, std::string_view with) {
  for (size_t at = 0; (at = text.find(old, at)) != std::string::npos; at += with.size()) {
    text.replace(at, old.size(), with);
  }
}
}  // namespace

float ProjectUtil::GetLevelDesignFloat(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max,
                                       float pow, float rate) {
  return ((max - min) * GrowthAt(startLevel, level, levelmax, pow) + min) * rate;
}

int32_t ProjectUtil::GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max,
                                    float pow, float rate) {
  return RoundEven(GetLevelDesignFloat(startLevel, level, levelmax, min, max, pow, rate));
}

int32_t ProjectUtil::GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int32_t min, int32_t max,
                                    float pow, float rate) {
  return GetLevelDesign(startLevel, level, levelmax, float(min), float(max), pow, rate);
}

int64_t ProjectUtil::GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int64_t min, int64_t max,
                                    float pow, float rate) {
  return RoundEven64((float(max - min) * GrowthAt(startLevel, level, levelmax, pow) + float(min)) * rate);
}

float ProjectUtil::GetSkillValueFloat(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue) {
  if (userValue == 0) return float(defaultValue);
  float t = std::clamp(float(userValue) * 0.001f, 0.0f, 1.0f);
  return (float(max) - float(min)) * t + float(min);
}

int32_t ProjectUtil::GetSkillValue(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue) {
  return userValue == 0 ? defaultValue : RoundEven(GetSkillValueFloat(userValue, min, max, defaultValue));
}

std::string ProjectUtil::CheckString(std::string_view text) {
  std::string clean(text);
  ReplaceAll(clean, "//", "/");
  ReplaceAll(clean, "\\n", "\n");
  return clean;
}

/*
 * Turns levels, rolls and table texts into the values that the game works with. One curve serves
 * the levelled overloads: it gives a share of the way from lowest to highest value, which is
 * scaled and, for whole numbers, rounded as the last step. The functions keep no state, though the
 * random one draws from the shared generator.
 */
#include "master/ProjectUtil.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Numbers.h"
#include "engine/core/Random.h"

namespace {
/// How far along the curve a level is: 0 at the start, 1 at `levelmax`.
float GrowthAt(int32_t startLevel, int32_t level, int32_t levelmax, float pow) {
  if (level <= startLevel || levelmax == 0) return 0;
  // From level 1 to 11 with exponent 2, level 6 gives 5 / 10 = 0.5, squared 0.25; between 10 and
  // 50 that makes 20. Past `levelmax` the share exceeds 1.
  return std::pow(float(level - startLevel) / float(levelmax - startLevel), pow);
}

void ReplaceAll(std::string& text, std::string_view old, std::string_view with) {
  // The search goes on behind the inserted text, so a replacement is not replaced again: "////"
  // becomes "//", not "/".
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
  // Rounded straight to 64 bits, since the way through the other overloads would end in an
  // `int32_t`.
  return RoundEven64((float(max - min) * GrowthAt(startLevel, level, levelmax, pow) + float(min)) * rate);
}

int32_t ProjectUtil::GetRandom(int32_t base, int32_t randomDegree) {
  int32_t half = RoundEven(randomDegree * 0.5);
  // A degree of 5 gives half = 2 and so -2 to 1; a degree of 1 rounds to 0 and leaves `base` as it
  // is.
  return half == 0 ? base : base + Random::Shared().Range(-half, half);
}

float ProjectUtil::GetSkillValueFloat(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue) {
  if (userValue == 0 || (min == 0 && max == 0)) return float(defaultValue);
  // A roll of 250 between 10 and 30 gives 15; rolls above 1000 stay at `max`.
  float t = std::clamp(float(userValue) * 0.001f, 0.0f, 1.0f);
  return (float(max) - float(min)) * t + float(min);
}

int32_t ProjectUtil::GetSkillValue(int32_t userValue, int32_t min, int32_t max, int32_t defaultValue) {
  return userValue == 0 ? defaultValue : RoundEven(GetSkillValueFloat(userValue, min, max, defaultValue));
}

List<std::string> ProjectUtil::GetStringToSplitValue(std::string_view text, char separator) {
  List<std::string> parts;
  for (size_t start = 0; start < text.size();) {
    // Without a further separator `find` returns `npos`; the cap makes the rest of the text the
    // last part.
    size_t end = std::min(text.find(separator, start), text.size());
    if (end > start) parts.Add(std::string(text.substr(start, end - start)));
    start = end + 1;
  }
  return parts;
}

int32_t ProjectUtil::GetVersionToInt(std::string_view version) {
  if (version.find('.') == std::string_view::npos) return 0;
  int32_t parts[3] = {};
  for (int32_t& part : parts) {
    size_t end = std::min(version.find('.'), version.size());
    part = ParseInt32(version.substr(0, end)).value_or(0);
    // The cap keeps a short version such as "1.2" from removing more than is left; its third part
    // then reads as 0.
    version.remove_prefix(std::min(end + 1, version.size()));
  }
  return parts[0] * 100000 + parts[1] * 1000 + parts[2];
}

const char* ProjectUtil::GetGradeColorString(int32_t grade) {
  switch (grade) {
    case 2: return "#00FF2AFF";
    case 3: return "#0083FFFF";
    case 4: return "#D100FFFF";
    case 5: return "#FF8B00FF";
    case 6: return "#FF3600FF";
    case 7: return "#AB005BFF";
    default: return "#ffffffff";
  }
}

int32_t ProjectUtil::GetPingPongIndex(int32_t i, int32_t length) {
  int32_t period = 2 * length - 2;
  // With 4 places the period is 6, so step 4 comes back to place 2.
  int32_t place = i % period;
  return place < length ? place : period - place;
}

std::string ProjectUtil::CheckString(std::string_view text) {
  std::string clean(text);
  ReplaceAll(clean, "//", "/");
  ReplaceAll(clean, "\\n", "\n");
  return clean;
}

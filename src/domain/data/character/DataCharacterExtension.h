#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Numbers.h"
#include "engine/core/Ref.h"

class DataCharacterEnemy;
class DataCharacterHero;
class DataCharacterPet;

/// Turns the whole numbers of the tables into the units of the game. Every product is single-precision, and the order
/// of its factors is part of the rules.
struct DataCharacterExtension {
  /// Units a second.
  static constexpr float GetMoveSpeedForIngame(int32_t speed) { return float(speed) * 0.01f; }
  static constexpr float ConvertIntToRate(int64_t thousandths) { return float(thousandths) * 0.001f; }
  /// Seconds.
  static constexpr float ConvertIntToTime(int32_t milliseconds) { return float(milliseconds) * 0.001f; }
  /// Units.
  static constexpr float ConvertIntToDistance(int32_t hundredths) { return float(hundredths) * 0.01f; }
  /// Degrees.
  static constexpr float ConvertIntToRotationAngle(int32_t tenths) { return float(tenths) * 0.1f; }

  static std::string GetPrefabPath(const Ref<DataCharacterHero>& hero);
  static std::string GetPrefabPath(const Ref<DataCharacterPet>& pet);
  static std::string GetPrefabPath(const Ref<DataCharacterEnemy>& enemy);
};

/// So many thousandths of a value, halves rounded to even. A share is as wide as the whole: late hit points and attacks
/// are far beyond 32 bits.
inline int32_t PerMille(int64_t thousandths, int32_t of) {
  return RoundEven(DataCharacterExtension::ConvertIntToRate(thousandths) * float(of));
}
inline int64_t PerMille(int64_t thousandths, int64_t of) {
  return RoundEven64(DataCharacterExtension::ConvertIntToRate(thousandths) * float(of));
}

/// What grows by `step` with each level above the first has gained at this one.
constexpr int32_t GainAtLevel(int32_t step, int32_t level) { return level > 1 ? step * (level - 1) : 0; }

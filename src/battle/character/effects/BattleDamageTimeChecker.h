#pragma once
#include <string>
#include <vector>

#include "battle/character/status/DamageTypeSet.h"
#include "engine/core/Time.h"

enum class E_DamageType : int32_t;

/// Keeps hits from reaching one character too often: by their kind of damage, and by their key. Game's clock.
class BattleDamageTimeChecker {
public:
  static constexpr float TIME_FOR_KEY = 1;

  /// Hits of this kind land once in `interval` seconds at the most.
  void AddCheck(E_DamageType type, float interval);
  bool IsReady(const DamageTypeSet& damageTypes) const;
  void Stamp(const DamageTypeSet& damageTypes);
  // The empty key always passes.
  bool IsReady(std::string_view key) const;
  void Stamp(std::string_view key);

private:
  struct Entity {
    E_DamageType Type;
    float Time;
    double Current;
  };
  std::vector<Entity> _dicByType;
  std::vector<std::pair<std::string, double>> _dicByKey;
};

/*
 * Compares the clock with the time of the last hit, kept per kind of damage and per key. IsReady
 * changes nothing, so a caller has to Stamp a hit for the pause to begin.
 */
#include "battle/character/effects/BattleDamageTimeChecker.h"

#include <algorithm>

void BattleDamageTimeChecker::AddCheck(E_DamageType type, float interval) {
  // Adding a kind again replaces its interval and forgets its last hit.
  std::erase_if(_dicByType, [type](auto& entity) { return entity.Type == type; });
  // Dated back by one interval so that the first hit passes even at time 0: with an interval of 2,
  // 0 - (-2) is not below 2.
  _dicByType.push_back({type, interval, -double(interval)});
}

bool BattleDamageTimeChecker::IsReady(const DamageTypeSet& damageTypes) const {
  // One kind that is still waiting holds back the whole set.
  return std::ranges::none_of(_dicByType, [&](auto& entity) {
    return damageTypes.Contains(entity.Type) && float(Time::Now() - entity.Current) < entity.Time;
  });
}

void BattleDamageTimeChecker::Stamp(const DamageTypeSet& damageTypes) {
  for (auto& entity : _dicByType) {
    if (damageTypes.Contains(entity.Type)) entity.Current = Time::Now();
  }
}

bool BattleDamageTimeChecker::IsReady(std::string_view key) const {
  if (key.empty()) return true;
  return std::ranges::none_of(
      _dicByKey, [key](auto& hit) { return hit.first == key && float(Time::Now() - hit.second) < TIME_FOR_KEY; });
}

void BattleDamageTimeChecker::Stamp(std::string_view key) {
  if (key.empty()) return;
  std::erase_if(_dicByKey, [key](auto& hit) { return hit.first == key; });
  _dicByKey.emplace_back(key, Time::Now());
}

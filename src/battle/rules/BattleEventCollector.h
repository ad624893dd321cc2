#pragma once
#include "engine/core/Subject.h"

class BattleManager;

struct BattleEventCollectorRawData {
  int32_t PlayTimeSec = 0;
  int32_t EnemyKillCount = 0;  ///< Of the normal grade.
  int32_t BossKillCount = 0, PlayerDamageCount = 0;
  int32_t TotalSoul = 0;  ///< Coins.
  int32_t EventDeathCallCount = 0, EventDestinyCount = 0, EventMonsterSpawnCount = 0, EventRestrictionCount = 0,
          EventSanctuaryCount = 0;
};

/// Counts what happens in a battle, on through all its starts.
class BattleEventCollector : public Object {
public:
  explicit BattleEventCollector(const BattleEventCollectorRawData& counts = {}) : _counts(counts) {}

  /// Hits count for those who are on the player's side now.
  void Start(BattleManager& manager);
  void Stop() { _dispose.Dispose(); }
  BattleEventCollectorRawData GetRawData() const { return _counts; }
  int32_t EnemyKillCount() const { return _counts.EnemyKillCount; }

private:
  BattleEventCollectorRawData _counts;
  Subscriptions _dispose;
};

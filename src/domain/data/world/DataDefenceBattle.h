#pragma once
#include "engine/core/Ref.h"

struct DefenceBattleMaster;

/// How many points a level of the defence dungeon pays.
class DataDefenceBattle : public Object {
public:
  explicit DataDefenceBattle(Ref<DefenceBattleMaster> master) : _master(std::move(master)) {}

  const Ref<DefenceBattleMaster>& Master() const { return _master; }
  int32_t GetReward(int32_t killCount) const;
  /// For a run that is skipped.
  int32_t GetFastReward() const;

private:
  Ref<DefenceBattleMaster> _master;
};

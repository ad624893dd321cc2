#pragma once
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/raid/DataRaidUser.h"
#include "domain/data/social/DataRank.h"
#include "ui/modes/ModeRewards.h"

/// What the end of the raid that the player is in brings them, once. It grants and saves before it shows anything.
class RaidEnding : public Object {
public:
  explicit RaidEnding(Ref<DataRaidRoom> room);

  // Each ends when the last of its windows has closed.
  Task<> ClearAsync();
  Task<> FailAsync();

  /// All members by the damage that they have dealt the boss.
  static List<Ref<DataRank>> DamageRanking(const DataRaidRoom& room, const List<Ref<DataRaidUser>>& members);

private:
  using Rewards = ModeRewards::Rewards;

  Rewards RollClearRewards() const;
  static int32_t CountOwnStages();
  Rewards RollStageRewards(int32_t stages) const;
  Task<> PayAsync();
  Task<> ShowDamageRank();

  Ref<DataRaidRoom> _room;
  bool _isOwner;
};

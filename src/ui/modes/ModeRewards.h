#pragma once
#include "domain/data/drop/DataDrop.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"

/// How the modes' panels turn finds into rewards, and give them.
struct ModeRewards {
  using Rewards = List<Ref<DataRewardItem>>;

  static Rewards OfTreasures(const List<Ref<UserTreasureEntity>>& treasures);
  /// One roll: its boxes, then its items. Nothing for null.
  static Rewards Roll(const Ref<DataDrop>& drop);
  /// To the session's player, without a save.
  static void Grant(const Rewards& rewards);
};

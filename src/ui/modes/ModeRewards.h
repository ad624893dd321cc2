#pragma once
#include "domain/data/reward/DataRewardItem.h"
#include "engine/core/List.h"

/// How the modes' panels give what they pay.
struct ModeRewards {
  using Rewards = List<Ref<DataRewardItem>>;

  /// To the session's player, without a save.
  static void Grant(const Rewards& rewards);
};

#pragma once
#include "domain/data/reward/DataRewardItem.h"
#include "engine/scene/Component.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/RewardIconView.h"

/// A few rewards side by side, as offers and prizes show them: chests stay closed and tell their odds. Its pieces are
/// `RewardRow` and `RewardGrid`.
class RewardListView : public Component {
  RowCopies<RewardIconView> _cells;
  Handle<RewardIconView> _template;
  FIELDS(_template)

public:
  /// Without `closedChests` it shows what they hold: for rewards that the player has got.
  Task<> InitializeAsync(List<Ref<DataRewardItem>> rewards, bool closedChests = true);
};

#pragma once
#include "domain/userdata/log/E_LogEvent.h"
#include "engine/scene/Component.h"
#include "ui/kit/RowCopies.h"
#include "ui/reward/RewardIconView.h"

class DataPatrolReward;
class DataRewardItem;

/// How long the squad is out: "10m", "4h" or "5h 12m".
std::string TimeOut(int32_t minutes);

/// What patrols bring at the player's best stage.
Ref<DataPatrolReward> PatrolPay();

/// What a patrol has gathered, and would grant: a cell for each item, and one for all chests of a kind.
class PatrolRewardView : public Component {
public:
  /// What so many minutes bring at the player's best stage. The seed decides the amounts.
  Task<> InitializeAsync(int32_t minutes, int64_t seed);
  const List<Ref<DataRewardItem>>& Items() const { return _rewardItems; }

private:
  List<Ref<DataRewardItem>> _rewardItems;
  RowCopies<RewardIconView> _caches;
  Handle<RewardIconView> _template;
  Handle<Node> _empty;
  FIELDS(_template, _empty)
};

/// The road that both kinds of patrol take from the grant to the display.
class PatrolGrant {
public:
  /// Grants the items, and saves nothing yet.
  explicit PatrolGrant(List<Ref<DataRewardItem>> items);
  /// Stores and logs, saves to the cloud and shows the items.
  Task<> FinishAsync(E_LogEvent event, std::vector<int32_t> extras) const;
  bool HasLevelRisen() const;
  Task<> ShowUserLevelUp() const;

private:
  List<Ref<DataRewardItem>> _items;
  int32_t _levelBefore;
};

/*
 * Declares the window of ranking rewards along with its list and rows. The window hands its tiers
 * to the list, and each row draws one of them as a rank mark beside its rewards.
 */
#pragma once
#include <string>

#include "domain/data/mission/DataRankReward.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "master/mission/RankRewardMaster.h"
#include "ui/modes/ranking/RankMark.h"
#include "ui/reward/RewardListView.h"

class RankRewardPopupListViewItem : public ListItemViewAnimation<Ref<DataRankReward>> {
  Handle<RankMark> _rank;
  Handle<RewardListView> _rewards;
  FIELDS(_rank, _rewards)

public:
  void UpdateData(const Ref<DataRankReward>& tier) override;
};

// Adds nothing to its base, but gives the list a type of its own, which RankingMenu registers by
// name.
class RankRewardPopupListView : public VerticalListView<RankRewardPopupListViewItem> {};

/// What each band of ranks wins.
class RankRewardPopup : public PopupBase {
  Handle<RankRewardPopupListView> _listView;
  Handle<Text> _title, _tip, _desc;
  Handle<Button> _close;
  FIELDS(_listView, _title, _tip, _desc, _close)

public:
  /// With the usual title and tip.
  static Task<> Open(const List<Ref<RankRewardMaster>>& tiers);
  /// Ends when the window has closed.
  Task<> ShowAsync(std::string title, List<Ref<DataRankReward>> tiers, std::string tip, std::string desc);
};

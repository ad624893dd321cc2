#pragma once
#include "domain/data/mission/DataRankEvent.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/social/DataRank.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// A ranking event: its times, the player's place, and once the ranks are settled the one claim of its reward.
class RankEventInfoPopup : public PopupBase {
public:
  /// Ends when the window has closed. `ranks` and `myRank` may be null.
  Task<> ShowAsync(Ref<DataRankEvent> data, List<Ref<DataRank>> ranks, Ref<DataRank> myRank);

private:
  bool IsSettled() const;
  bool IsClaimed() const;
  void ShowTimes();
  void ShowClaim();
  Task<> ShowRankingAsync();
  Task<> ClaimAsync();
  List<Ref<DataRewardItem>> Grant(const DataRank& mine);

  Ref<DataRankEvent> _event;
  List<Ref<DataRank>> _ranks;
  Ref<DataRank> _mine;
  bool _isClaiming = false;

  Handle<Button> _reward, _rank, _confirm;
  Handle<Node> _confirmCheckMark;
  Handle<Text> _myRank, _myScore, _rankingStartText, _remainText, _tip;
  FIELDS(_reward, _rank, _confirm, _confirmCheckMark, _myRank, _myScore, _rankingStartText, _remainText, _tip)
};

/// Stands beside a `SideButton`, and offers it while a ranking event runs; marked while a reward may wait.
class RankEventButtonView : public Component {
public:
  /// With the event that runs now, or null.
  void Initialize(Ref<DataRankEvent> data);

private:
  Task<> OpenAsync();

  Ref<DataRankEvent> _event;
  bool _isOpen = false;
};

#pragma once
#include <string>

#include "battle/Battle.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/ModePanel.h"
#include "ui/reward/RewardListView.h"

class UserDataModel;

struct ChallengeTowerPanelListData {
  Ref<WorldMaster> Master;
  Ref<DataRewardGroup> RewardGroup;  ///< Of its first clear.
  bool IsLock = false, IsComplete = false;
};

struct ChallengeTowerPanelContext : Object {
  Subject<ChallengeTowerPanelListData> SubjectClick;
  std::string Title;
};

/// One floor.
class ChallengeTowerPanelListViewItem
    : public ListItemViewAnimation<ChallengeTowerPanelListData, ChallengeTowerPanelContext> {
public:
  void OnCreated(const ChallengeTowerPanelListData& data, int32_t index) override;
  void UpdateData(const ChallengeTowerPanelListData& data) override;

private:
  ChallengeTowerPanelListData _data;

  Handle<Button> _battleStart;
  Handle<Text> _title, _subTitle;
  Handle<RewardListView> _rewards;
  Handle<Node> _complete, _lockMark;
  FIELDS(_battleStart, _title, _subTitle, _rewards, _complete, _lockMark)
};

class ChallengeTowerPanelListView : public VerticalListView<ChallengeTowerPanelListViewItem> {
public:
  /// Ends with the floor of this index at the top.
  Task<> InitializeAsync(Ref<UserDataModel> user, int32_t key, List<Ref<WorldMaster>> masters, int32_t index);
  Observable<ChallengeTowerPanelListData>& OnClick() { return _shared->SubjectClick; }

private:
  Ref<ChallengeTowerPanelContext> _shared = New<ChallengeTowerPanelContext>();
};

/// The floors of one challenge, which open one after the other and cost nothing.
class ChallengeTowerPanel : public ModePanel {
public:
  using Battle = Ref<WorldMaster>;

  /// Of the tower that is always there.
  static int32_t MainKey();
  /// Of the next floor; none behind the last.
  static List<Ref<DataRewardItem>> Prizes(const UserChallengeModel& challenge);
  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserChallengeModel> model);
  Observable<Battle>& OnBattle() { return _subjectBattle; }

private:
  Task<> EnterAsync(ChallengeTowerPanelListData floor);

  Subject<Battle> _subjectBattle;
  Ref<DataChallenge> _challenge;

  Handle<Text> _tip, _title, _remainText;
  Handle<Node> _timer;
  Handle<ChallengeTowerPanelListView> _listView;
  FIELDS(_tip, _title, _remainText, _timer, _listView)
};

#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "framework/list/ListItemViewBase.h"
#include "framework/list/ListViewBase.h"
#include "master/mission/EventPassRewardMaster.h"
#include "ui/reward/RewardIconView.h"

enum class E_EventPassRewardGoldType : int32_t;
class Button;
class Text;
class UserEventPassModel;

/// One reward of a pass: a step on a line, of which 0 is the free one.
struct EventPassCell {
  int32_t RewardId() const;
  /// A paid cell whose type is missing or unknown wants the pass.
  E_EventPassRewardGoldType Type() const;
  bool ShowsLock() const;
  // The first paid line's type binds the second too.
  bool NeedsPass() const;
  bool NeedsAdvert() const;

  Ref<EventPassRewardMaster> Master;
  int32_t ItemIndex = 0;
};

/// What the rows of one showing share.
struct EventPassContext : Object {
  Ref<UserEventPassModel> Model;
  int64_t Point = 0;  ///< At the opening: rows that scroll in later must agree with those above them.
  Subject<EventPassCell> Clicks;
};

class EventPassListViewItemChild : public Component {
public:
  /// Without a reward it is hidden.
  Task<> InitializeAsync(EventPassCell cell, bool isRewarded, bool havePass);
  void Rewarded();
  void ClearMark();
  /// Whether a touch claims it, without an advert.
  void SetDue(bool isDue);

  const EventPassCell& Cell() const { return _cell; }
  Observable<>& OnClick();

private:
  EventPassCell _cell;
  Handle<Node> _lockMark, _adsMark, _rewarded;
  Handle<RewardIconView> _rewardIconView;
  Handle<Button> _button;
  FIELDS(_lockMark, _adsMark, _rewarded, _rewardIconView, _button)
};

/// One step with its free and paid cells.
class EventPassListViewItem : public ListItemViewBase<Ref<EventPassRewardMaster>, EventPassContext> {
public:
  void OnCreated(const Ref<EventPassRewardMaster>& step, int32_t index) override;
  void UpdateData(const Ref<EventPassRewardMaster>& step) override;

private:
  Handle<EventPassListViewItemChild> _freeItem, _goldItem1, _goldItem2;
  Handle<Node> _secondLine, _lock;
  Handle<Text> _staticNeedCount, _currentCount, _currentLevel;
  std::vector<Handle<Node>> _activeMark;
  FIELDS(_freeItem, _goldItem1, _goldItem2, _secondLine, _lock, _staticNeedCount, _currentCount, _currentLevel,
         _activeMark)
};

/// The steps of a pass. There are rows only for those in sight, and each reads claims and passes when it shows: after a
/// claim or a purchase, `UpdateViews` draws the change.
class EventPassListView : public VerticalListView<EventPassListViewItem> {
public:
  /// It stands at the last step that is reached.
  Task<> InitializeAsync(Ref<UserEventPassModel> model);
  Observable<EventPassCell>& OnClick() { return _shared->Clicks; }
  /// Makes rows a little higher or lower than in the prefab, so that whole ones fill the window.
  void FitRows();
  /// Goes to the first reward that can be claimed: it may lie far above the last step that is reached.
  void ShowFirstWaiting();

private:
  float _rowHeight = 0;  // in the prefab
  Ref<EventPassContext> _shared = New<EventPassContext>();
};

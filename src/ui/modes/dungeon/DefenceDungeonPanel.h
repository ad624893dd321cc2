#pragma once
#include "battle/Battle.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/dungeon/EntryViews.h"
#include "ui/modes/dungeon/LadderPanel.h"
#include "ui/modes/dungeon/ModeTickets.h"
#include "ui/reward/RewardListView.h"

/// The entry to the defence of the gate. It doesn't open where no day refills its tickets.
class DefenceDungeonPanel : public LadderPanel {
public:
  using Battle = Ref<WorldMaster>;

  static int32_t TicketId();
  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel);
  /// A level has been paid for.
  Observable<Battle>& OnBattle() { return _subjectBattle; }

protected:
  void Awake() override;
  void UpdateButtons() override;

private:
  void ShowRecord();
  Task<> EnterAsync();
  /// Repeats the highest level that was played, whichever is chosen.
  Task<> FastClearAsync();
  Task<> WatchAdvertAsync();
  Task<> ShowRankingAsync();

  Ref<UserDataModel> _user;
  ModeTickets _tickets;
  Subject<Battle> _subjectBattle;

  Handle<RewardListView> _rewards;
  Handle<SeasonRecordView> _record;
  Handle<TicketButtons> _entry;
  Handle<FastClearButton> _fast;
  FIELDS(_rewards, _record, _entry, _fast)
};

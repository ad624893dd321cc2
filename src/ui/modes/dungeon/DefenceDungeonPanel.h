#pragma once
#include "battle/Battle.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/dungeon/PrizeList.h"
#include "ui/modes/dungeon/TicketPanel.h"

class UserDataModel;

/// The entry to the defence of the gate. It doesn't open where no day refills its tickets.
class DefenceDungeonPanel : public TicketPanel {
public:
  using Battle = Ref<WorldMaster>;

  static int32_t TicketId();
  static List<Ref<DataRewardItem>> Prizes();
  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel);
  /// A level has been paid for.
  Observable<Battle>& OnBattle() { return _subjectBattle; }

protected:
  void Awake() override;
  void UpdateButtons() override;
  Task<> EnterAsync() override;

private:
  void ShowRecord();
  /// Repeats the highest level that was played, whichever is chosen.
  Task<> FastClearAsync();
  Task<> ShowRankingAsync();

  Ref<UserDataModel> _user;
  Subject<Battle> _subjectBattle;

  Handle<PrizeList> _rewards;
  Handle<SeasonRecordView> _record;
  Handle<FastClearButton> _fast;
  FIELDS(_rewards, _record, _fast)
};

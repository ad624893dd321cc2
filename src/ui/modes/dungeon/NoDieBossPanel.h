#pragma once
#include "battle/Battle.h"
#include "domain/data/social/DataRank.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/ui/widgets/Text.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/dungeon/EntryViews.h"
#include "ui/modes/dungeon/LadderPanel.h"
#include "ui/modes/dungeon/ModeTickets.h"
#include "ui/reward/RewardListView.h"

/// The entry to the boss who doesn't die. It doesn't open where no day refills its tickets.
class NoDieBossPanel : public LadderPanel {
public:
  using Battle = Ref<WorldMaster>;

  static int32_t TicketId();
  /// Writes the score of a row, and in the ranking of all servers puts the server before its name. It may be null.
  static void SetRankScore(const Ref<DataRank>& rank, bool isglobal);

  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel);
  /// A level has been paid for.
  Observable<Battle>& OnBattle() { return _subjectBattle; }

protected:
  void Awake() override;
  void ShowLevel(int32_t step) override;
  void UpdateButtons() override { _entry->UpdateView(_tickets); }

private:
  Task<> EnterAsync();
  Task<> ShowRankingAsync();

  ModeTickets _tickets;
  Subject<Battle> _subjectBattle;

  Handle<Text> _rewardTip;
  Handle<RewardListView> _rewards;
  Handle<SeasonRecordView> _record;
  Handle<TicketButtons> _entry;
  FIELDS(_rewardTip, _rewards, _record, _entry)
};

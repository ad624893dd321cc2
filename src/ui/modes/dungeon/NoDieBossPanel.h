#pragma once
#include "battle/Battle.h"
#include "domain/data/social/DataRank.h"
#include "engine/ui/widgets/Text.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/dungeon/PrizeList.h"
#include "ui/modes/dungeon/TicketPanel.h"

class UserDataModel;

/// The entry to the boss who doesn't die. It doesn't open where no day refills its tickets.
class NoDieBossPanel : public TicketPanel {
public:
  using Battle = Ref<WorldMaster>;

  static int32_t TicketId();
  static List<Ref<DataRewardItem>> Prizes();
  /// Writes the score of a row, and in the ranking of all servers puts the server before its name. It may be null.
  static void SetRankScore(const Ref<DataRank>& rank, bool isglobal);

  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel);
  /// A level has been paid for.
  Observable<Battle>& OnBattle() { return _subjectBattle; }

protected:
  void Awake() override;
  void ShowLevel(int32_t step) override;
  Task<> EnterAsync() override;

private:
  Task<> ShowRankingAsync();

  Subject<Battle> _subjectBattle;

  Handle<Text> _rewardTip;
  Handle<PrizeList> _rewards;
  Handle<SeasonRecordView> _record;
  FIELDS(_rewardTip, _rewards, _record)
};

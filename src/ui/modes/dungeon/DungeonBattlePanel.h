#pragma once
#include "battle/Battle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/modes/dungeon/EntryViews.h"
#include "ui/modes/dungeon/LadderPanel.h"
#include "ui/modes/dungeon/ModeTickets.h"
#include "ui/reward/RewardListView.h"

/// The entry to one of the dungeons that take tickets.
class DungeonBattlePanel : public LadderPanel {
public:
  using Battle = Ref<DataDungeonBattle>;

  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel, int32_t groupkey);
  /// A level has been paid for.
  Observable<Battle>& OnBattle() { return _subjectBattle; }

protected:
  void Awake() override;
  void ShowLevel(int32_t step) override;
  void UpdateButtons() override;

private:
  Battle FindLevel(int32_t index) const;
  bool MayFastClear() const;
  Task<> EnterAsync();
  Task<> FastClearAsync();
  Task<> WatchAdvertAsync();

  Ref<UserDataModel> _user;
  int32_t _groupKey = 0;
  List<Battle> _dungeon;  // the lowest level first
  ModeTickets _tickets;
  Subject<Battle> _subjectBattle;

  Handle<Text> _title, _rewardTip, _gametip;
  Handle<Image> _symbolIcon;
  Handle<RewardListView> _rewards;
  Handle<TicketButtons> _entry;
  Handle<FastClearButton> _fast;
  FIELDS(_title, _rewardTip, _gametip, _symbolIcon, _rewards, _entry, _fast)
};

#pragma once
#include "battle/Battle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/modes/dungeon/PrizeList.h"
#include "ui/modes/dungeon/TicketPanel.h"

class UserDataModel;

/// The entry to one of the dungeons that take tickets.
class DungeonBattlePanel : public TicketPanel {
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
  Task<> EnterAsync() override;

private:
  Battle FindLevel(int32_t index) const;
  bool MayFastClear() const;
  Task<> FastClearAsync();

  Ref<UserDataModel> _user;
  int32_t _groupKey = 0;
  List<Battle> _dungeon;  // the lowest level first
  Subject<Battle> _subjectBattle;

  Handle<Text> _title, _rewardTip, _gametip;
  Handle<Image> _symbolIcon, _foe;
  Handle<PrizeList> _rewards;
  Handle<FastClearButton> _fast;
  FIELDS(_title, _rewardTip, _gametip, _symbolIcon, _foe, _rewards, _fast)
};

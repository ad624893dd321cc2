#pragma once
#include "battle/Battle.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"
#include "ui/kit/recovery/RecoveryTimerView.h"
#include "ui/modes/dungeon/EntryViews.h"
#include "ui/modes/dungeon/LadderPanel.h"
#include "ui/reward/odds/TreasureGroupProbView.h"

class UserDataModel;

/// The entry to the cave of chests, which costs a point of those that come back with time.
class FarmingDungeonPanel : public LadderPanel {
public:
  using Battle = Ref<WorldMaster>;

  /// Its chests.
  static List<Ref<DataRewardItem>> Prizes();
  /// Ends when the panel has closed.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel);
  /// A level has been paid for.
  Observable<Battle>& OnBattle() { return _subjectBattle; }

protected:
  void Awake() override;
  void ShowLevel(int32_t step) override;
  void UpdateButtons() override;

private:
  Battle World() const { return WorldOf(E_WorldType::FarmingDungeon, Level()); }
  bool TakePoint();
  Task<> EnterAsync();
  Task<> FastClearAsync();

  Ref<UserDataModel> _user;
  Ref<UserRecoveryModel> _points;
  Subject<Battle> _subjectBattle;

  Handle<TreasureGroupProbView> _normalTreasureView, _bossTreasureView;
  Handle<FillAmountRecoveryTimerView> _recoveryView;
  Handle<Button> _battleStart;
  Handle<FastClearButton> _fast;
  FIELDS(_normalTreasureView, _bossTreasureView, _recoveryView, _battleStart, _fast)
};

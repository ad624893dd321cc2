#pragma once
#include "domain/data/league/DataPVPScore.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/modes/league/LeagueProgressView.h"
#include "ui/modes/league/LeagueRankingPopup.h"

class LeagueWeek;
class UserDataModel;

/// One opponent.
class LeaguePanelItem : public Component {
public:
  /// `result` is that of the battle against them since the last refresh, or null.
  void Initialize(const Ref<PvpResult>& result, Ref<DataPvpBattleEntity> data);
  const Ref<DataPvpBattleEntity>& Data() const { return _data; }
  Observable<>& OnClick() { return _btn->OnClick(); }

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(_btn); }

private:
  Ref<DataPvpBattleEntity> _data;

  Handle<PlainText> _nick;
  Handle<Text> _level, _battleRate, _topRate;
  Handle<CharacterIconView> _characterIcon;
  Handle<Button> _btn;
  Handle<Node> _winRoot, _loseRoot;
  FIELDS(_nick, _level, _battleRate, _topRate, _characterIcon, _btn, _winRoot, _loseRoot)
};

/// The league's tab: the player's week, the opponents on offer, and the time until the week turns. Each showing fills
/// it anew, and so do the start of a week and the line that is back. The ranking goes on while it shows.
class LeaguePanel : public BattlePanelBase {
public:
  LeaguePanel();
  ~LeaguePanel() override;

  void Initialize(Ref<UserDataModel> user, Ref<UserCharacterModel> hero);
  Task<> InitializeAsync();
  /// A battle against this opponent has been booked.
  Observable<Ref<DataPvpBattleEntity>>& OnExecutePvp() { return _subjectExecutePvp; }

protected:
  Task<> OnShowAsync() override;
  Task<> OnHideAsync() override;

private:
  /// Goes on while the panel shows already: on a bad line the answers take a minute.
  Task<> FillAsync();
  /// With the cloud, of which the head and the rewards tell.
  Task<> CatchUpAsync();
  Task<> UpdateRankingAsync();
  void UpdatePvpTargets(const Ref<DataPvpBattle>& targets);
  Task<> UpdateMyRank();
  void ShowTimes();
  void Tick();
  Task<> RefreshAsync();
  Task<> ChallengeAsync(Handle<LeaguePanelItem> row);
  Task<> ShowRanking();

  Ref<UserCharacterModel> _hero;
  Ref<LeagueWeek> _week;
  RowCopies<LeaguePanelItem> _opponents;
  Subscriptions _disposeRows, _disposeShowing;
  Subject<Ref<DataPvpBattleEntity>> _subjectExecutePvp;
  bool _isBusy = false, _isBreak = false, _hasTriedAgain = false;
  DateTime _dayWithoutBattles;

  Handle<LeagueRankViewItem> _myRankView;
  Handle<LeaguePanelItem> _template;
  Handle<LeagueProgressView> _leagueProgressView;
  Handle<Text> _txtBattleRate, _txtBattleResult, _txtRefreshRemainTime, _txtRankingSeason, _txtLeagueRemainTime,
      _txtLeagueRestartRemain, _whyNobody;
  Handle<Button> _btnRanking, _btnInfo, _btnReward, _btnRefresh;
  Handle<Node> _leagueEnd, _noOpponents;
  FIELDS(_myRankView, _template, _leagueProgressView, _txtBattleRate, _txtBattleResult, _txtRefreshRemainTime,
         _txtRankingSeason, _txtLeagueRemainTime, _txtLeagueRestartRemain, _btnRanking, _btnInfo, _btnReward,
         _btnRefresh, _leagueEnd, _noOpponents, _whyNobody)
};

/*
 * Shows the running league week and leads from an opponent's row to a battle. Each showing starts
 * a fill, which catches up on results, ranking, opponents and last week's reward, while a
 * one-second tick redraws the times and fills again when the week turns. The fill, a refresh and a
 * challenge share _isBusy, so that none of them begins while another waits for an answer or for
 * the player. A challenge ends by sending the opponent to the subscribers of OnExecutePvp.
 */
#include "ui/modes/league/LeaguePanel.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/social/DataRank.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/PlaySession.h"
#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/mission/RankRewardMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/OtherPlayer.h"
#include "ui/modes/league/LeagueBattleConfirmPopup.h"
#include "ui/modes/league/LeagueWeek.h"
#include "ui/modes/ranking/RankRewardPopup.h"
#include "ui/modes/ranking/RankingPopup.h"

namespace {
void TellLeagueObstacle(E_Localize message) { PopupExtension::ShowOk(App::Popup(), message).Forget(); }

/// On a server of their own nobody ever joins the player.
bool IsLeagueForOne() { return !App::Platform().IsForSeveral(); }

/// Who won what is known to the cloud alone.
Task<> TellWhereOffline(Task<> step) {
  // The step is awaited inside the try, since its exception surfaces at the co_await. Only a
  // PlatformError becomes a message; any other exception goes on to the caller.
  try {
    co_await step;
  } catch (const PlatformError&) {
    TellLeagueObstacle(E_Localize::NEED_NETWORK_FUNC);
  }
}

Task<> ShowLeagueRewards() {
  auto tiers =
      RankRewardMaster::GetList().Where([](auto& row) { return row->rank_type == "TOP" && row->Key == "PVP"; });
  tiers.SortBy([](auto& row) { return row->rank_min; });
  return RankRewardPopup::Open(tiers);
}
}  // namespace

void LeaguePanelItem::Initialize(const Ref<PvpResult>& result, Ref<DataPvpBattleEntity> data) {
  _data = std::move(data);
  auto hero = _data->Data()->GetCharacterMain();
  OtherPlayer::ShowName(_nick, _data->Data()->nick);
  OtherPlayer::ShowHero(_characterIcon, hero);
  _characterIcon->HideText();
  UIExtension::Set(_level, Format("Lv.{0}", hero->Level()));
  UIExtension::Set(_battleRate, Format("{0:N0}", App::Formula()->GetBattleRate(hero)));
  // Rank 30 of 200 gives 15%, and rank 1 of 1000 gives 0.1, which is raised to 1%. The divisor is
  // at least 1, so an empty ranking doesn't divide by zero.
  const float share = float(_data->Rank()) / float(std::max(1, _data->MaxUser())) * 100;
  UIExtension::Set(_topRate, Format("{0:N0}%", std::max(1.0f, share)));  // nobody stands among the top 0%
  // Without a result both marks are hidden.
  _winRoot->SetActive(result && result->result == PvpResult::Win);
  _loseRoot->SetActive(result && result->result == PvpResult::Lose);
}

LeaguePanel::LeaguePanel() = default;
LeaguePanel::~LeaguePanel() = default;

void LeaguePanel::Initialize(Ref<UserDataModel>, Ref<UserCharacterModel> hero) {
  _hero = std::move(hero);
  SetIsInitialized(true);
  GetNode().SetActive(false);
  ButtonClickEventHelper::OnClickEvent(_btnRefresh).Subscribe(this, [this] {
    return TellWhereOffline(RefreshAsync());
  });
  ButtonClickEventHelper::OnClickEvent(_btnRanking).Subscribe(this, [this] { return ShowRanking(); });
  ButtonClickEventHelper::OnClickEvent(_btnReward).Subscribe(this, ShowLeagueRewards);
  ButtonClickEventHelper::OnClickEvent(_btnInfo).Subscribe(this, [] {
    return OpenWindow<DescPopup>(Localize::Get(E_Localize::LeagueInfoTitle), Localize::Get(E_Localize::LeagueDesc),
                                 900);
  });
}

Task<> LeaguePanel::OnShowAsync() {
  _hasTriedAgain = false;
  // Not awaited, so the panel appears while the answers are still on their way.
  FillAsync().Forget();
  _disposeShowing.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Tick(); }));
  if (auto& watcher = App::Watcher()) {
    // Coming back to the app leads to the battle tab, once for each showing. The subscription ends
    // with the showing, so it doesn't pull the player out of another tab.
    _disposeShowing.Add(watcher->OnAppResume().SubscribeOnce(this, [] {
      if (auto& ui = BattleUI::Instance()) ui->CommonMenu()->InvokeButton(E_CommonMenu::Battle);
    }));
  }
  co_await BattlePanelBase::OnShowAsync();
}

Task<> LeaguePanel::FillAsync() {
  const Handle<PanelManager> panels = PanelManager::Instance();  // the next scene has others
  // A fill that is still running from an earlier showing is left to finish; a second one beside it
  // would work on the same week and rows.
  if (!_isBusy) co_await InitializeAsync();
  co_await panels->ShowStoryAnimation(E_StoryStamp::FirstLeague, [this] { return IsShow(); });
}

Task<> LeaguePanel::OnHideAsync() {
  // Stops the tick and the wait for the app's return before the panel goes.
  _disposeShowing.Dispose();
  return BattlePanelBase::OnHideAsync();
}

Task<> LeaguePanel::InitializeAsync() {
  const FlagScope busy(_isBusy);
  if (App::Session()) _hero = PlaySession::CurrentHero();
  _week = New<LeagueWeek>(_hero->DataCharacter());
  // Held for the whole fill. Tick compares it with the week to notice that a break has begun or
  // ended.
  _isBreak = !_week->IsRunning();
  // Forgets that a refresh was useless, so the new fill can offer the button again.
  _dayWithoutBattles = {};
  UIExtension::Set(_txtRankingSeason, E_Localize::PVP_RANKING_SEASON_FORMAT, _week->Year(), _week->Week());
  UIExtension::Set(_txtBattleRate, Format("{0:N0}", App::Formula()->GetMyBattleRate(_hero->DataCharacter())));
  // Drawn before the first wait, and again at the end, as the answers may have changed what is
  // due.
  ShowTimes();

  co_await CatchUpAsync();
  co_await UpdateRankingAsync();
  Ref<DataPvpBattle> opponents;
  // In a break the opponents stay null, and UpdatePvpTargets then removes the rows.
  if (!_isBreak) opponents = co_await _week->GetOpponentsAsync();
  UpdatePvpTargets(opponents);
  ShowTimes();
  // During a break the fill ends here, so last week's reward is asked for only in a running week.
  if (_isBreak) co_return;
  if (!ProjectUtil::IsNetworkable()) co_return TellLeagueObstacle(E_Localize::NEED_NETWORK_FUNC);
  co_await TellWhereOffline(_week->GiveLastWeeksRewardAsync());
}

// The rank is redrawn before the reward window opens, so the new score already stands behind it.
// ChallengeAsync calls this too, to settle what is open before it counts the battles left.
Task<> LeaguePanel::CatchUpAsync() {
  const auto paid = co_await _week->CatchUpAsync();
  co_await UpdateMyRank();
  co_await IRuleWindows::Current().ShowRewardMulti(paid, Localize::Get(E_Localize::RewardTitleLeagueUp), true);
}

Task<> LeaguePanel::UpdateRankingAsync() {
  co_await _week->UpdateRankingAsync();
  co_await UpdateMyRank();
}

void LeaguePanel::UpdatePvpTargets(const Ref<DataPvpBattle>& targets) {
  // Former subscriptions go first: a row that Resize keeps would otherwise start two challenges at
  // one press.
  _disposeRows.Dispose();
  auto rows = _opponents.Resize(_template, targets ? targets->Users.size() : 0);
  // An empty list is explained only in a running week; in a break ShowTimes shows the league's end
  // instead.
  _noOpponents->SetActive(rows.empty() && !_isBreak);
  UIExtension::Set(_whyNobody, Localize::Get(IsLeagueForOne() ? "LeagueForOne" : "LeagueNoOpponents"));
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->Initialize(_week->ResultAgainst(*targets->Users[i]), targets->Users[i]);
    _disposeRows.Add(
        rows[i]->OnClick().Subscribe(this, [this, row = rows[i]] { return TellWhereOffline(ChallengeAsync(row)); }));
  }
}

Task<> LeaguePanel::UpdateMyRank() {
  const auto score = _week->RankedScore();
  const auto ranking = _week->Ranking();
  // A player without a row in the ranking, or a ranking not yet there, is shown with a default
  // row.
  auto row = ranking && ranking->myRank ? ranking->myRank : New<DataRank::DTO>();
  UIExtension::Set(_txtBattleResult, score->GetBattleResultText());
  co_await _myRankView->InitializeAsync(score, New<DataRank>(Ranker::Uid(), row));
  co_await _leagueProgressView->InitializeAsync(score->score());
}

void LeaguePanel::ShowTimes() {
  const DateTime now = App::Ntp()->UtcNow();
  _leagueEnd->SetActive(_isBreak);
  UIExtension::Set(_txtLeagueRestartRemain,
                   Localize::Get(E_Localize::PVP_RESTART_TO) + ProjectUtil::GetRemainTime(_week->StartTime(), now));
  UIExtension::Set(
      _txtLeagueRemainTime,
      _isBreak ? "" : Localize::Get(E_Localize::PVP_LEAGUE_END_TO) + ProjectUtil::GetRemainTime(_week->EndTime(), now));

  const bool isDue = LeagueWeek::IsRefreshDue();
  UIExtension::Set(_txtRefreshRemainTime, E_Localize::PVP_NEXT_REFRESH,
                   _isBreak || isDue ? "-" : LeagueWeek::RefreshStamp()->GetRemainTime());
  // Three conditions must hold: the refresh is due, the week runs, and today isn't the day on
  // which RefreshAsync found a refresh useless. As the date is in UTC, the last one lifts at
  // midnight UTC.
  _btnRefresh->SetInteractable(isDue && !_isBreak && _dayWithoutBattles != now.Date());
}

void LeaguePanel::Tick() {
  // The two flags are opposites while nothing has changed. Equal ones mean a turn: true and true,
  // the break is over; false and false, the week has ended.
  const bool hasTurned = _isBreak == _week->IsRunning() || ProjectUtil::IsCloseTime(_week->EndTime());
  // Once for each showing: a server that answers and stores nothing would hold the screen with one try after the other.
  const bool triesAgain = _week->IsAnsweredAgain() && !_hasTriedAgain;
  // A running fill, refresh or challenge isn't disturbed. The retry isn't marked as used here, so
  // a later tick can still make it.
  if (_isBusy) return ShowTimes();
  if (hasTurned || triesAgain) {
    // Marked before the fill starts, so that a failure doesn't lead to another retry in this
    // showing.
    _hasTriedAgain |= triesAgain;
    return InitializeAsync().Forget();
  }
  // Only the ranking is fetched, without _isBusy, for it doesn't touch the opponents' rows.
  if (LeagueWeek::IsRankingDue()) UpdateRankingAsync().Forget();
  ShowTimes();
}

Task<> LeaguePanel::RefreshAsync() {
  // Asked again at the press, because the button's state is up to a second old.
  if (_isBusy || !_week->IsRunning() || !LeagueWeek::IsRefreshDue()) co_return;
  if (!App::Ntp()->IsCached()) co_return TellLeagueObstacle(E_Localize::InvalidTime);
  const FlagScope busy(_isBusy);

  if (co_await _week->IsRefreshUselessAsync()) {
    // Remembers the day, which makes ShowTimes below disable the button until the date changes or
    // the panel is filled anew.
    _dayWithoutBattles = App::Ntp()->UtcNow().Date();
    TellLeagueObstacle(E_Localize::InvalidPvpBattleCount);
  } else if (auto opponents = co_await _week->RefreshAsync()) {
    UpdatePvpTargets(opponents);
  } else {
    // No opponents came back: the message tells a server for one player from one where merely
    // nobody new was found.
    PopupExtension::ShowOk(App::Popup(), IsLeagueForOne() ? "LeagueForOne" : "LeagueNobodyNew").Forget();
  }
  ShowTimes();
}

Task<> LeaguePanel::ChallengeAsync(Handle<LeaguePanelItem> row) {
  if (_isBusy) co_return;
  if (App::FlashMemory()->AutoBattle) co_return TellLeagueObstacle(E_Localize::CantPlayByAutoBattle);
  // Held while the popup is open. Neither Tick nor a refresh can then fill the rows anew, so the
  // row still belongs to this opponent at the end.
  const FlagScope busy(_isBusy);

  const auto opponent = row->Data();
  const auto earlier = _week->ResultAgainst(*opponent);
  const auto difficulty = co_await OpenWindow<LeagueBattleConfirmPopup>(_hero, opponent, earlier);
  // Ends on a closed popup, and on any choice against an opponent with whom a result above 0 is
  // already recorded.
  if (!difficulty || (earlier && earlier->result > 0)) co_return;
  // The week may have ended while the player was choosing, so it is asked again.
  if (!_week->IsRunning()) co_return TellLeagueObstacle(E_Localize::PVP_LEAGUE_END);
  // Must come before HasBattleLeft, which should count with the results caught up.
  co_await CatchUpAsync();
  if (!_week->HasBattleLeft()) co_return TellLeagueObstacle(E_Localize::InvalidPvpBattleCount);

  const Connecting connecting;  // nothing may lead away between the booking and its battle
  if (co_await _week->BeginBattleAsync(opponent, difficulty->Id)) co_return _subjectExecutePvp.Send(opponent);
  // After a failed booking, a result that is now known means this opponent was already fought;
  // without one the network gets the blame. The row is then drawn again with what is known.
  const bool isKnown = bool(_week->ResultAgainst(*opponent));
  TellLeagueObstacle(isKnown ? E_Localize::PVP_ERROR_ALREADY_BATTLE : E_Localize::NEED_NETWORK_FUNC);
  row->Initialize(_week->ResultAgainst(*opponent), opponent);
}

Task<> LeaguePanel::ShowRanking() {
  const auto ranking = _week->Ranking();
  if (!ranking) {
    RankingPopup::CheckAny({});  // which says why
    co_return;
  }
  // Null where the ranking has no row for the player.
  auto mine = ranking->myRank ? New<DataRank>(Ranker::Uid(), ranking->myRank) : nullptr;
  co_await OpenWindow<RankingPopup>(Localize::Get(E_Localize::PVP_RANKING),
                                    RankingPopup::RefreshTip(E_Localize::PVP_RANKING_DESC),
                                    LeagueRankingPopup::RowsOf(*ranking), mine, false);
}

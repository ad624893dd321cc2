/*
 * Shows the defence mode with its record, level choice and tickets, and leads to a battle or a
 * fast clear. ShowAsync sets up the tickets and corrects the saved level before it opens the level
 * choice. Both ways in check tickets and inventory before a ticket is taken. A battle closes the
 * panel and is signalled to listeners, while a fast clear pays out on the spot from the best
 * recorded run and leaves the panel open.
 */
#include "ui/modes/dungeon/DefenceDungeonPanel.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataDefenceBattle.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/score/RankingUseCase.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/mode/DefenceBattleMaster.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/dungeon/FastClear.h"
#include "ui/modes/ranking/RankingPopup.h"

namespace {
constexpr int32_t defenceAdvertId = 2;

Ref<DataRewardItem> DefenceRunes(int64_t count) {
  return New<DataRewardItem>(E_ItemType::Item, GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeRuneId), count);
}

Ref<DefenceBattleMaster> RulesOf(int32_t level) {
  const auto rules = DefenceBattleMaster::Get(level);
  // A level without a row of its own uses the rules of the last row.
  return rules ? rules : DefenceBattleMaster::GetList().Last();
}

int32_t RunesOf(const UserStageBestScore& run) {
  // A stage of 0 or less means no run, which pays nothing.
  return run.Stage > 0 ? New<DataDefenceBattle>(RulesOf(run.Stage))->GetReward(run.Score) : 0;
}

/// A short try at a new level takes nothing from what the one below has brought. Older saves know only that it was won.
int32_t RunesOfBestRun(UserDataModel& user) {
  // Takes the better of the last run and the one a level below. If they bring 40 and 90, the
  // result is 90. Where the last level won has a row, the pay for its ClearKill is a floor: 100
  // there would lift the result to 100, while 75 would leave it at 90.
  const int32_t runes = std::max(RunesOf(*user.GetLastDefenceDungeon()), RunesOf(*user.GetDefenceBelowLast()));
  const auto won = DefenceBattleMaster::Get(user.LastDefenceDungeon());
  return won ? std::max(runes, New<DataDefenceBattle>(won)->GetReward(won->ClearKill)) : runes;
}

Task<RankingUseCase::Standings> DefenceStandings() {
  return New<RankingUseCase>()->GetTopRank(E_Ranking::Defence, false, false);
}
}  // namespace

int32_t DefenceDungeonPanel::TicketId() { return GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceTicketItemId); }

List<Ref<DataRewardItem>> DefenceDungeonPanel::Prizes() { return {DefenceRunes(1)}; }

void DefenceDungeonPanel::Awake() {
  TicketPanel::Awake();
  // The fast clear spends things, so it runs alone. The ranking is just looked at, so a slow
  // answer doesn't hold up the other buttons.
  OnPress(_fast->Button(), [this] { return FastClearAsync(); });
  OnLook(_record->RankButton(), [this] { return ShowRankingAsync(); });
}

Task<> DefenceDungeonPanel::ShowAsync(Ref<UserDataModel> userDataModel) {
  _user = userDataModel;
  _tickets =
      ModeTickets(TicketId(), GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceTicketNeedCount), defenceAdvertId);
  // Where the tickets can't be set up, the panel isn't shown at all.
  if (!_tickets.RefillLimit()) co_return;

  Begin();
  ShowRecord();
  // Runs before the level choice opens, because it may change LastDefenceDungeon, from which the
  // highest level is worked out. A change is saved further down, before the panel starts to run.
  const bool isPutBack = _user->CheckLastDefenceDungeon(App::Firebase()->Remote()->CheckLastDungeonLevel());
  _levels->Open("LastDefenceDungeon", HighestLevel(E_WorldType::Defence, _user->LastDefenceDungeon()));
  _entry->Initialize(_tickets);
  _fast->Initialize(_tickets);
  if (isPutBack) co_await IBattleProgress::Current().SaveInPassing();
  // Not waited for, so the panel opens without the ranking and the rank comes in later.
  _record->ShowRankAsync(DefenceStandings).Forget();
  co_await _rewards->InitializeAsync(Prizes());
  co_await RunAsync();
}

void DefenceDungeonPanel::ShowRecord() {
  // The season is checked before the best score is read, so the score shown is the one that holds
  // after that check.
  _user->CheckDefenceScore(GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceSeason));
  const int64_t best = _user->BestDefenceScore();
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  // A best score below 1 gives an empty text. The ranking needs both a server entry and its switch
  // above 0.
  _record->Initialize(best < 1 ? "" : DB_UserDefenceScoreUseCase::GetScoreText(best),
                      server && server->IsShowDefenceRank > 0);
}

void DefenceDungeonPanel::UpdateButtons() {
  TicketPanel::UpdateButtons();
  // A fast clear needs a last run at the chosen level or higher, and enough tickets. With a last
  // run at 6, level 6 can be cleared fast and 7 can't.
  _fast->UpdateView(_user->GetLastDefenceDungeon()->Stage >= Level() && _tickets.HasEnough(), _tickets.CountText());
}

Task<> DefenceDungeonPanel::EnterAsync() {
  const Battle world = WorldOf(E_WorldType::Defence, Level());
  if (!world || !CheckTickets(E_Localize::NotEnoughDefenceTicket)) co_return;
  if (!UserEquipUseCase::CheckInventoryCount(true)) co_return;

  // Follows the checks with no wait between, so what they found still holds. The save is started
  // after the battle has been signalled and isn't waited for, so it doesn't delay the start.
  _tickets.TakeForBattle();
  Close();
  _subjectBattle.Send(world);
  IBattleProgress::Current().SaveInPassing().Forget();
}

Task<> DefenceDungeonPanel::FastClearAsync() {
  const auto record = _user->GetLastDefenceDungeon();
  // Plays the level of the last run, not the chosen one: with a last run at 7 and level 5 chosen,
  // the drops are those of 7.
  const Battle world = WorldOf(E_WorldType::Defence, record->Stage);
  if (!world || !CheckTickets(E_Localize::NotEnoughDefenceTicket)) co_return;
  if (!UserEquipUseCase::CheckInventoryCount(true)) co_return;
  if (record->Stage < Level() || FastClear::Item()->Count() < 1 || !FastClear::CheckNetwork()) co_return;

  auto run = New<FastClear>(world);
  // The payout has three parts: runes for the best run, the drops of the level's rules and the
  // roll of the fast clear itself. It is complete before the ticket is taken.
  FastClear::Rewards rewards{DefenceRunes(RunesOfBestRun(*_user))};
  rewards.AddRange(DataDrop::Roll(DataDrop::TryCreate(RulesOf(world->Index)->DropKey)));
  rewards.AddRange(run->Roll());
  _tickets.Take();
  co_await run->SettleAsync(rewards, E_LogEvent::DefenceDungeonFast, E_Localize::FastClearDefenceDungeonTitle);
  // The ticket count has changed, and with it perhaps whether another fast clear is possible.
  UpdateButtons();
}

Task<> DefenceDungeonPanel::ShowRankingAsync() {
  auto [top, mine] = co_await DefenceStandings();
  // The player may have left while the standings were loading, and the popup would then open over
  // something else.
  if (!IsOpen() || !RankingPopup::CheckAny(top)) co_return;
  // The rank just fetched also refreshes the record, so panel and popup agree.
  _record->UpdateRankingView(mine);
  co_await OpenWindow<RankingPopup>(Localize::Get(E_Localize::DefenceRankingTitle),
                                    RankingPopup::RefreshTip(E_Localize::DefenceRankingDesc), top, mine, false);
}

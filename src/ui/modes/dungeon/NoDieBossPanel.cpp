/*
 * Fills the boss panel from the player's data and the global configuration, then lets the player
 * enter a level or look at the ranking. ShowAsync sets up tickets, record, level selector and
 * prizes before it hands over to RunAsync. A press on the enter button checks everything first,
 * then pays, closes and sends the world to the subscribers of OnBattle. The standings are fetched
 * separately for the record view and for the popup.
 */
#include "ui/modes/dungeon/NoDieBossPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/score/RankingUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/ranking/RankingPopup.h"

namespace {
bool IsNoDieRankingGlobal() { return GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRankingMode) == 1; }

Task<RankingUseCase::Standings> NoDieStandings() {
  return New<RankingUseCase>()->GetTopRank(E_Ranking::NoDieBoss, IsNoDieRankingGlobal(), false);
}
}  // namespace

int32_t NoDieBossPanel::TicketId() { return GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossTicketItemId); }

// The rune item comes first in any case. The two further items join only while the show mode is 1
// and their id is above 0. The count of 1 is never seen, as PrizeRow hides it.
List<Ref<DataRewardItem>> NoDieBossPanel::Prizes() {
  List<int32_t> items{GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieRuneItemId)};
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossShowRewardMode) == 1) {
    for (auto key : {E_GlobalConfig::NoDieBossRewardItem1, E_GlobalConfig::NoDieBossRewardItem2}) {
      if (const int32_t item = GlobalConfigMaster::GetInt(key); item > 0) items.Add(item);
    }
  }
  return items.Select([](int32_t item) { return New<DataRewardItem>(E_ItemType::Item, item, int64_t(1)); });
}

void NoDieBossPanel::SetRankScore(const Ref<DataRank>& rank, bool isglobal) {
  if (!rank) return;
  if (isglobal)
    rank->SetNick(Format("{0} {1}", Localize::Get(Format("ServerRankPrefix_{0}", rank->Server())), rank->Nick()));
  rank->SetScoreString(Format("{0:N0}", rank->Score()));
}

void NoDieBossPanel::Awake() {
  TicketPanel::Awake();
  OnLook(_record->RankButton(), [this] { return ShowRankingAsync(); });
}

Task<> NoDieBossPanel::ShowAsync(Ref<UserDataModel> userDataModel) {
  // Must come before BestNoDieBossScore is read below, as it checks the stored best against the
  // current season.
  userDataModel->CheckBestNoDieBossScore(GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossSeason));
  _tickets = ModeTickets(TicketId(), GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossTicketNeedCount));
  // Leaves before Begin, so the panel never opens for tickets without a daily refill.
  if (!_tickets.RefillLimit()) co_return;

  Begin();
  const int64_t best = userDataModel->BestNoDieBossScore();
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  // A best score below 1 is shown as an empty text. The rank is off where the current server is
  // unknown.
  _record->Initialize(best < 1 ? "" : Format("{0:N0}", best), server && server->IsShowNoDieBossRank > 0);
  // The selector needs its level before RunAsync, whose first ShowLevel reads Level().
  _levels->Open("LastNoDieBossDungeon", HighestLevel(E_WorldType::NoDieBoss, userDataModel->LastNoDieBossDungeon()));
  _entry->Initialize(_tickets);
  // Not awaited, so a slow ranking doesn't hold up the opening; the prizes below are awaited.
  _record->ShowRankAsync(NoDieStandings).Forget();
  co_await _rewards->InitializeAsync(Prizes());
  co_await RunAsync(E_StoryStamp::FirstNoDie);
}

// The step doesn't matter here. A level without rules leaves the tip as it was.
void NoDieBossPanel::ShowLevel(int32_t) {
  if (auto rules = NoDieBossBattleMaster::Get(Level()))
    UIExtension::Set(_rewardTip, E_Localize::NoDieBossClearRewardTip, rules->RewardTime);
}

Task<> NoDieBossPanel::EnterAsync() {
  // The world, the room in the inventory and the tickets are all checked before anything is taken,
  // so a refusal costs nothing.
  const Battle world = WorldOf(E_WorldType::NoDieBoss, Level());
  if (!world || !UserEquipUseCase::CheckInventoryCount(true)) co_return;
  if (!CheckTickets(E_Localize::NotEnoughNoDieBossTicket)) co_return;

  _tickets.TakeForBattle();
  // The save isn't awaited: the panel closes and the battle is sent without waiting for it.
  IBattleProgress::Current().SaveInPassing().Forget();
  Close();
  _subjectBattle.Send(world);
}

Task<> NoDieBossPanel::ShowRankingAsync() {
  auto [top, mine] = co_await NoDieStandings();
  // The panel may have closed while the standings were on their way; then no popup may open.
  if (!IsOpen() || !RankingPopup::CheckAny(top)) co_return;
  _record->UpdateRankingView(mine);
  for (auto& rank : top) SetRankScore(rank, IsNoDieRankingGlobal());
  // The player's own row gets its score but no server before the name, in either mode. It may be
  // null.
  SetRankScore(mine, false);
  co_await OpenWindow<RankingPopup>(Localize::Get(E_Localize::NoDieBossRankingTitle),
                                    RankingPopup::RefreshTip(E_Localize::NoDieBossRankingDesc), top, mine, false);
}

/*
 * Opens the stage rankings and keeps the side button of the ranking event up to date. A tap on the
 * ranking button reaches ShowStageRanking, which lets the player choose between normal and hard or
 * goes straight to normal. Wire sets the event button at once, at each game start, and when the
 * clock passes the next turn found in the event table.
 */
#include "ui/modes/ranking/RankingMenu.h"

#include <algorithm>
#include <limits>

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/social/DataRank.h"
#include "domain/rules/score/RankEventUseCase.h"
#include "domain/rules/score/RankingUseCase.h"
#include "domain/session/PlaySession.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/MissionEnums.h"
#include "master/mission/RankEventMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/ranking/RankEventInfoPopup.h"
#include "ui/modes/ranking/RankMark.h"
#include "ui/modes/ranking/RankRewardPopup.h"
#include "ui/modes/ranking/RankingPopup.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/modes/ranking/TopRankerView.h"

namespace {
Task<> OpenStageRanking(E_Localize title, List<Ref<DataRank>> top, Ref<DataRank> mine) {
  auto season = App::Firebase()->Remote()->GetCurrentSever()->SeasonStageRanking();
  // The player is left out only if a valid season runs and they have no entry in it; without a
  // season nobody is.
  const bool isLeftOut = season && season->IsValid() && !season->IsEntry(PlaySession::CurrentUser());
  return OpenWindow<RankingPopup>(Localize::Get(title), RankingPopup::RefreshTip(E_Localize::PVP_RANKING_DESC), top,
                                  mine, isLeftOut);
}

Task<> ShowStageRankingOf(bool isHard) {
  auto [top, mine] =
      co_await New<RankingUseCase>()->GetTopRank(isHard ? E_Ranking::StageHard : E_Ranking::Stage, false, false);
  if (!RankingPopup::CheckAny(top)) co_return;
  // The hard ranking shows the player's place as the query returned it, the normal one as
  // RankManager holds it.
  co_await (isHard ? OpenStageRanking(E_Localize::StageRankingPopupTitleDifficulty, top, mine)
                   : OpenStageRanking(E_Localize::StageRankingPopupTitle, top, App::Rank()->CurrentRankStage()));
}

Task<> ShowChosenStageRanking() {
  List<SelectButtonEntity> rankings{{Localize::Get(E_Localize::StageRankingListItemNormal)},
                                    {Localize::Get(E_Localize::StageRankingListItemHard)}};
  // The signs are only decoration: if the atlas doesn't load, the choice opens without them.
  if (auto signs = co_await App::Loader()->LoadAsync<SpriteAtlas>("SpriteAtlas/CommonIcon")) {
    rankings[0].Sprite = signs->Find("trophy");
    rankings[1].Sprite = signs->Find("diamond-trophy");
  }
  const int32_t chosen =
      co_await OpenWindow<SelectButtonPopup>(Localize::Get(E_Localize::StageRankingSelect), rankings, -1);
  // The answer is an index into `rankings`, so 0 is normal and 1 is hard, and their order above
  // must stay. A negative answer means that nothing was chosen.
  if (chosen >= 0) co_await ShowStageRankingOf(chosen == 1);
}
/// When the next ranking event begins, has its ranks settled or ends, in Unix ms.
int64_t NextTurnOfRankEvents() {
  const int64_t now = App::Ntp()->UnixTimeMs();
  // Stays at the maximum when no turn lies ahead, and the button then waits for a game start. With
  // turns at 100, 200 and 300 and the clock at 150, the result is 200.
  int64_t next = std::numeric_limits<int64_t>::max();
  for (auto& row : RankEventMaster::GetList()) {
    for (const int64_t turn : {row->Start, row->CheckStart, row->End}) {
      if (turn >= now) next = std::min(next, turn);
    }
  }
  return next;
}
}  // namespace

void RankingMenu::RegisterTypes() {
  TypeRegistry::Shared()
      .Add<RankMark, RankingPopup, RankingPopupListView, RankingPopupListViewItem, RankRewardPopup,
           RankRewardPopupListView, RankRewardPopupListViewItem, RankEventInfoPopup, RankEventButtonView,
           ServerEventView, ServerEventInfoPopup, TopRankerView, TopRankerViewItem>();
}

void RankingMenu::Wire(BattleUI& ui) {
  ui.Side("ranking").Wire(ShowStageRanking);

  Handle<RankEventButtonView> button = ui.Side("rankEvent").GetNode().Add<RankEventButtonView>();
  auto update = [button] { button->Initialize(New<RankEventUseCase>()->GetEvent()); };
  update();
  ui.Battle()->OnGameStart().Subscribe(&ui, update);
  // One idle stage may last for a night.
  Interval(1, Clock::Real).Subscribe(&ui, [update, turn = NextTurnOfRankEvents()](int64_t) mutable {
    // The turn must be truly past: at the very same millisecond NextTurnOfRankEvents would find it
    // again, and the button would be updated twice for it.
    if (App::Ntp()->UnixTimeMs() <= turn) return;
    turn = NextTurnOfRankEvents();
    update();
  });
}

Task<> RankingMenu::ShowStageRanking() {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  if (!server) co_return;
  // Both must agree: the server must not hide the difficulties, and the config must offer them.
  const bool offersChoice =
      server->HideRankDifficulty == 0 && GlobalConfigMaster::GetInt(E_GlobalConfig::ShowStageRankingDifficulty) == 1;
  co_await (offersChoice ? ShowChosenStageRanking() : ShowStageRankingOf(false));
}

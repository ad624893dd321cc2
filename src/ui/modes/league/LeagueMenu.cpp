/*
 * Registers the league's interface types and connects its tab to the rest of the battle screen. An
 * opponent whom the panel sends after a successful booking leads to the scene move. When the
 * running battle is itself a league battle, an information bar is made as well, and filled once
 * the battle reports.
 */
#include "ui/modes/league/LeagueMenu.h"

#include "battle/root/BattleManager.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/TypeRegistry.h"
#include "master/define/AppEnums.h"
#include "master/define/StageEnums.h"
#include "ui/main/BattleUI.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/main/stage/TopBars.h"
#include "ui/modes/league/LeagueBattleConfirmPopup.h"
#include "ui/modes/league/LeaguePanel.h"
#include "ui/modes/league/LeagueProgressView.h"
#include "ui/modes/league/LeagueRankingPopup.h"
#include "ui/modes/league/LeagueResultPanel.h"
#include "ui/modes/league/PvpInfoView.h"

void LeagueMenu::RegisterTypes() {
  TypeRegistry::Shared()
      .Add<LeaguePanel, LeaguePanelItem, LeagueProgressView, LeagueRankViewItem, LeagueRankingPopup,
           LeagueRankingPopupListView, LeagueRankingPopupListViewItem, LeagueBattleConfirmPopup,
           LeagueBattleConfirmPopupItem, LeagueResultPanel, PvpInfoView>();
}

void LeagueMenu::Wire(BattleUI& ui) {
  auto panel =
      ui.Tabs().Wire<LeaguePanel>(E_CommonMenu::League, [](Handle<LeaguePanel> tab) { return tab->ShowAsync(); });
  panel->Initialize(ui.User(), ui.Hero());
  // LeaguePanel sends this only when BeginBattleAsync has succeeded, so the move needs no further
  // check.
  panel->OnExecutePvp().Subscribe(&ui, [](const Ref<DataPvpBattleEntity>& opponent) {
    return IScreenMoves::Current().MoveToSceneForLeague(opponent);
  });

  // The tab above is wired in every world; the bar below belongs to league battles alone.
  if (ui.Battle()->DataWorld()->WorldType() != E_WorldType::League) return;
  auto bar = ui.Panel()->Make<PvpInfoView>(ui.TopBars()->ForLeague());
  // The battle and its opponent are read when the event comes and not while wiring.
  ui.OnBattlePost().Subscribe(&*bar, [&ui, bar] {
    bar->Follow(ui.Battle());
    return bar->InitializeAsync(ui.User()->NickName(), ui.Hero()->DataCharacter(), ui.Battle()->SceneParam()->PvpData);
  });
}

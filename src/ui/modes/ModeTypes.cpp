/*
 * Passes registration and wiring on to the menus of the four mode groups, and picks the panel to
 * reopen after a battle. The first two run through the menus one by one; the last awaits the
 * chosen panel, so its caller waits as long as that menu's task does.
 */
#include "ui/modes/ModeTypes.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "domain/cloud/raid/RaidManager.h"
#include "engine/core/TypeRegistry.h"
#include "ui/main/BattleUI.h"
#include "ui/modes/LevelSelector.h"
#include "ui/modes/dungeon/DungeonMenu.h"
#include "ui/modes/league/LeagueMenu.h"
#include "ui/modes/raid/RaidMenu.h"
#include "ui/modes/ranking/RankingMenu.h"

void RegisterModeTypes() {
  TypeRegistry::Shared().Add<LevelSelector>();
  DungeonMenu::RegisterTypes();
  LeagueMenu::RegisterTypes();
  RaidMenu::RegisterTypes();
  RankingMenu::RegisterTypes();
}

void WireModes(BattleUI& ui) {
  DungeonMenu::Wire(ui);
  LeagueMenu::Wire(ui);
  RaidMenu::Wire(ui);
  RankingMenu::Wire(ui);
}

Task<> ShowStartPanel(E_StartPanel panel) {
  switch (panel) {
    case E_StartPanel::Farming: co_return co_await DungeonMenu::ShowFarmingDungeon();
    case E_StartPanel::Raid: co_return co_await RaidMenu::ShowRaidPanel(App::Raid()->CurrentRoomInfo());
    case E_StartPanel::Defence: co_return co_await DungeonMenu::ShowDefenceDungeon();
    case E_StartPanel::NoDie: co_return co_await DungeonMenu::ShowNoDieDungeonDungeon();
    case E_StartPanel::Challenge:
      // ChallengeTowerPanel stores this key when it opens, so the player returns to the same
      // tower.
      co_return co_await DungeonMenu::ShowChallengeTowerOf(App::FlashMemory()->ChallengeKey);
    case E_StartPanel::Dungeon: co_return co_await DungeonMenu::ShowDungeon(App::FlashMemory()->DungeonKey);
    // Nothing to reopen, so the caller goes on at once.
    case E_StartPanel::None: co_return;
  }
}

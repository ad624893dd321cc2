/*
 * Checks the team scene, the paging of the lobby and the tag buttons of the fight. The first test
 * works through a whole scene by taps, while the other two copy a prefab into the running game and
 * drive its view directly. Loading and movement take time, so positions and calls are read only
 * after a wait.
 */
#include "app/scene/SceneMove.h"
#include "app/side/LobbyScrollViewMain.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "engine/core/Format.h"
#include "engine/scene/Prefab.h"
#include "ui/hero/HeroGame.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/HeroTagButtonsView.h"

TEST(HeroScenes, TheTeamsHeroesChangePlacesAndOneLeadsToItsOwnSceneAndBack) {
  TestGame game({.Start = Starts::LatePlayer});
  SceneMove::ToTeamEdit();
  game.Settle();
  const std::string main = game.TextOf("mainHero/name"), sub = game.TextOf("subHero/name");
  ASSERT_NE(main, sub);
  auto heroes = New<UserCharacterUseCase>()->GetAll();
  game.Tap("subHero/change");
  game.Wait(0.3);
  // The cell is found by the place of the main hero's name among all heroes. Choosing the main
  // hero for the second place makes the two swap.
  game.Tap(
      Format("list/hero[{0}]", heroes.Select([](auto& hero) { return hero->DataCharacter()->Name(); }).IndexOf(main)));
  EXPECT_EQ(game.TextOf("mainHero/name"), sub);
  EXPECT_EQ(game.TextOf("subHero/name"), main);

  game.Tap("mainHero/info");
  EXPECT_TRUE(game.Shows("weapon"));
  game.Back();
  EXPECT_EQ(game.TextOf("mainHero/name"), main);
}

TEST(HeroScenes, TheLobbysPagesSnapToTheNearest) {
  TestGame game;
  auto pager =
      Prefab::Load("Prefab/UI/LobbyPages")->CopyTo(PanelManager::Instance()->GetNode())->Get<LobbyScrollViewMain>();
  game.Wait(0.1);
  // A short drag of 430 springs back, and one of 700 that goes even further upwards, 720, does not
  // turn the page. Only the level drag of 700 reaches page 1.
  for (auto [way, page] : {std::pair{Vec2(-430, 0), 0.0f}, {{-700, 720}, 0.0f}, {{-700, 0}, 1.0f}}) {
    game.Drag("pages/worldPage", way);
    game.Wait(1.5);
    EXPECT_NEAR(pager->Position(), page, 0.01f) << way.x << " " << way.y;
  }
  game.Tap("toWorld");
  game.Wait(1.5);
  EXPECT_NEAR(pager->Position(), 0, 0.01f);
}

TEST(HeroTagButtons, OnlyAReadyHeroIsCalledAndOnceForEachSwap) {
  HeroGame game;
  auto main = game.OnField();
  auto sub =
      game.Await(game.Battle().PlayerManager()->CreateHeroAsync(DataCharacterHero::CreateHeroForIcon(21), {}, false));
  auto pair =
      Prefab::Load("Prefab/UI/HeroTagButtons")->CopyTo(*BattleUI::Instance()->IngameRoot())->Get<HeroTagButtonsView>();
  game.Await(pair->InitializeAsync(main, sub));
  std::vector<Handle<GoCharacterHero>> called;
  auto heard = pair->OnClick().Subscribe([&](const Handle<GoCharacterHero>& hero) { called.push_back(hero); });

  auto front = pair->CurrentButton();
  front->CoolTime(0.5f, 2.7f);
  // The 2.7 seconds left are shown rounded down.
  EXPECT_EQ(game.TextOf("fore/seconds"), "2");
  pair->InvokeClick();
  EXPECT_TRUE(called.empty());

  front->CoolTime(1, 0);
  pair->InvokeClick();
  // A second click right behind the first, before the swap is over, must not call again.
  front->Button()->Click();
  game.Wait(1);
  EXPECT_EQ(called, std::vector{sub});
  EXPECT_EQ(pair->CurrentButton()->Hero(), main);
}

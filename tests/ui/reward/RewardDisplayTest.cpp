/*
 * Drives the reward displays in a simulated game: a test asks PanelManager to show rewards, gets a
 * task back, lets time pass with Wait, taps or presses back, and then looks at whether the task is
 * done and what is on the screen. The task ends when its display closes, so most checks are about
 * the moment at which it may or may not be done. Panels, popups and the player are reached through
 * shared objects, so the game has to be created before anything is shown. The waits are part of
 * what is tested: they place a tap before, in or after the time in which taps are ignored.
 */
#include "TestGame.h"
#include "base/App.h"
#include "battle/view/overlay/ScreenArea.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/lists/ScrollView.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/ContentsOpenPopup.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/main/MainScreen.h"
#include "ui/main/PanelManager.h"
#include "ui/main/RewardDisplay.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/RewardPanel.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"
#include "ui/reward/result/ModeResultPanels.h"

namespace {
Ref<DataRewardItem> CoinReward(int64_t count) { return New<DataRewardItem>(E_ItemType::Coin, count); }

// The content is fixed in advance through ItemType and ItemId, so a test knows what will come out
// of the chest.
Ref<DataRewardItem> RewardInChest(E_ItemType kind, int32_t id) {
  auto chest = New<UserTreasureEntity>();
  chest->TreasureId = 1;
  chest->ItemType = int32_t(kind);
  chest->ItemId = id;
  chest->ItemValue = 1;
  return New<DataRewardItem>(chest, true);
}

// Looks below the panel that PanelManager keeps, so rewards must have been shown before. The
// handles can be compared between two displays, which is how the reuse of cells is checked.
std::vector<Handle<RewardIconView>> GridCells() {
  return PanelManager::Instance()->RewardPanel()->GetNode().Find("multi")->GetAllBelow<RewardIconView>();
}

// The first second takes the tap past the time in which a new display ignores it. The 0.2 s after
// it lets the display close before the caller looks.
void DismissRewards(Driver& game) {
  game.Wait(1);
  game.Tap("dismiss");
  game.Wait(0.2);
}
}  // namespace

TEST(RewardDisplay, RewardsShowInTurnAndAChestWaitsForItsTap) {
  TestGame game;
  // With the game's time stopped, the display still has to run and close, so its timing may not
  // hang on the time scale.
  Time::SetScale(0);
  auto panels = PanelManager::Instance();
  auto showing = panels->ShowReward({CoinReward(70), RewardInChest(E_ItemType::Equip, 11101)}, "", true);
  game.Wait(1);
  EXPECT_EQ(game.TextOf("prize/count"), "x70");
  EXPECT_FALSE(game.Shows("title"));

  // By now the coins have gone and the chest's turn has come. It holds equipment and stays shut
  // however long it is left, which is why no prize is to be seen.
  game.Wait(8);  // coins go by themselves
  EXPECT_FALSE(game.Shows("prize"));
  game.Back();  // does what it says: "Tap to open"
  game.Wait(1);
  EXPECT_TRUE(game.Shows("prize/equip") && panels->IsShowRewardPanel());
  EXPECT_EQ(game.TextOf("single/name"), DataEquip::Create(11101)->Name());
  // The first back key opened the chest and this second one closes the display. Only then does the
  // task end, for both rewards together.
  game.Back();
  game.Await(showing, 1);
  EXPECT_FALSE(panels->IsShowRewardPanel());
}

TEST(RewardDisplay, ATapOnWhatNeedsNoExplanationCloses) {
  TestGame game;
  const auto pet = New<DataRewardItem>(E_ItemType::Pet, 1, 1), other = New<DataRewardItem>(E_ItemType::Pet, 2, 1);
  // The tap goes to the picture itself, not to the area for dismissing. A pet has no details to
  // open, so alone or in a grid the touch has to count as a wish to close.
  for (auto& [rewards, cell] :
       {std::pair{RewardDisplay::Rewards{pet}, "prize"}, {{pet, other}, "reward[0]"}, {{CoinReward(70)}, "prize"}}) {
    auto showing = PanelManager::Instance()->ShowRewardMulti(rewards, "", false);
    game.Wait(0.5);
    game.Tap(cell);
    game.Await(showing, 1);
  }
}

TEST(RewardDisplay, ASecondTapAtWhatHasBroughtItLeavesItOpen) {
  TestGame game;
  const auto pet = New<DataRewardItem>(E_ItemType::Pet, 1, 1), other = New<DataRewardItem>(E_ItemType::Pet, 2, 1);
  // The tap comes 0.3 s after the opening and must be lost, not stored: at 0.6 s the display is
  // still open. The later tap on "dismiss" shows that ignoring the first has not locked it.
  for (auto& rewards : {RewardDisplay::Rewards{pet}, {pet, other}}) {
    auto showing = PanelManager::Instance()->ShowRewardMulti(rewards, "", false);
    game.Wait(0.3);
    Pointer::Tap(Vec2(Interface::ScreenSize()) * Vec2(0.5f, 0.1f));  // sooner than a test's `Tap`, which waits
    game.Wait(0.3);
    EXPECT_FALSE(showing.IsDone());
    game.Tap("dismiss");
    game.Await(showing, 1);
  }
}

TEST(RewardDisplay, PlainGoodsGoByThemselvesOnceTheyCanBeRead) {
  TestGame game;
  // Two quests give a longer title than the shop's, and a longer title needs more time to be read.
  const std::string bought = Localize::Get(E_Localize::ShopRewardTitle),
                    quests = QuestMissionView::RewardTitle({"Defeat 10 enemies", "Open a chest"});
  // The seconds fit a rule of half a second, plus half a second for each kind, plus half a second
  // for the shop's title: five kinds bought give 0.5 + 2.5 + 0.5 = 3.5. Two kinds without a title
  // give 1.5, and the quests' title doubles that to 3.0.
  for (auto& [title, kinds, seconds] : {std::tuple{std::string(), 1, 1.0},
                                        {bought, 1, 1.5},
                                        {std::string(), 2, 1.5},
                                        {bought, 5, 3.5},
                                        {quests, 2, 3.0}}) {
    SCOPED_TRACE(seconds);
    RewardDisplay::Rewards rewards;
    // The five numbers differ on purpose, since equal rewards are added up in one cell and would
    // count as one kind.
    for (int32_t item : {7, 13, 15, 20, 30}) rewards.Add(New<DataRewardItem>(E_ItemType::Item, item, int64_t(1)));
    // Keeps the first `kinds` of the five. The counter lives in the lambda and goes down with each
    // call: with 2 it lets items 7 and 13 through and then answers false.
    rewards = rewards.Where([&, left = kinds](auto&) mutable { return left-- > 0; });
    auto showing = PanelManager::Instance()->ShowRewardMulti(rewards, title, false);
    // The display must end between 0.2 s and 1 s after the expected time. Going too early fails
    // the first check and going too late the second.
    game.Wait(seconds + 0.2);
    EXPECT_FALSE(showing.IsDone());
    game.Wait(0.8);
    EXPECT_TRUE(showing.IsDone());
  }
}

TEST(RewardDisplay, NewsWaitsForATap) {
  TestGame game;
  // The title decides here and not the reward: the same coins under an empty title would go by
  // themselves long before the 10 s are over.
  for (auto news :
       {E_Localize::RewardTitleLeagueUp, E_Localize::LeagueRewardTitle, E_Localize::RankingEventRewardTitle}) {
    auto showing = PanelManager::Instance()->ShowReward(CoinReward(70), Localize::GetWithArgs(news, 3));
    game.Wait(10);
    EXPECT_FALSE(showing.IsDone());
    game.Tap("dismiss");
    game.Await(showing, 1);
  }
}

TEST(RewardDisplay, WhatClosesByItselfHandsNeitherBackKeyNorTapOn) {
  TestGame game;
  auto panels = PanelManager::Instance();
  // Two reward displays and two popups, so that the rule is held to both by PanelManager and by
  // the popup layer. The closing 2 of the popups lets them go without a tap.
  const std::function<Task<>()> kinds[] = {
      [&] { return panels->ShowReward(CoinReward(2), ""); },
      [&] { return panels->ShowRewardMulti({CoinReward(2), CoinReward(3)}, "", false); },
      [] { return PopupExtension::ShowOkText(App::Popup(), "Soon gone", 42, 2); },
      [] { return OpenWindow<ContentsOpenPopup>("Shop", "The shop is open.", 2); },
  };
  for (auto& show : kinds) {
    // Half a second is the longest delay tried here, so a tap must still be swallowed that long
    // after the window has gone.
    for (const double late : {-1.0, 0.0, 0.25, 0.5}) {  // the back key, or a tap so long after
      SCOPED_TRACE(Format("kind {0}, {1:0.00} s", &show - kinds, late));
      auto below = PopupExtension::ShowOkText(App::Popup(), "Below");
      game.Wait(1);
      // The place is taken while the lower window is still uncovered. The same point is tapped
      // later, when the other window has only just gone from above it.
      const Vec2 button = *game.Sight().TryReach(*game.Find("ok"));
      game.Await(show(), 5);
      if (late < 0) {
        Keys::Down("Escape");
        Keys::Up("Escape");
      } else {
        game.Wait(late);
        Pointer::Tap(button);
      }
      // After a quiet second the lower window must be there still and answer its button again, so
      // the protection may neither let the input through nor last.
      game.Wait(1);
      EXPECT_FALSE(below.IsDone());
      Pointer::Tap(button);
      game.Await(below, 1);
    }
  }
}

TEST(RewardDisplay, WhatClosesByItselfHandsNoTapOnThoughItWasTouchedBefore) {
  TestGame game;
  const std::function<Task<>()> kinds[] = {
      [] { return PopupExtension::ShowOkText(App::Popup(), "Soon gone", 42, 2); },
      [] { return OpenWindow<ContentsOpenPopup>("Shop", "The shop is open.", 2); },
  };
  for (auto& show : kinds) {
    auto below = PopupExtension::ShowOkText(App::Popup(), "Below");
    game.Wait(1);
    const Vec2 button = *game.Sight().TryReach(*game.Find("ok"));
    auto shown = show();
    // The window would go at about 2 s, so this touch comes shortly before its end. It must not
    // close the window, and it must not use up the protection that follows the closing.
    game.Wait(1.7);
    // The shift leads away from the button to the text. It is multiplied by the screen's scale, so
    // that it fits at other resolutions too.
    Pointer::Tap(button + Vec2(0, 240) * Interface::ScreenScale());  // at its words
    EXPECT_FALSE(shown.IsDone());
    game.Await(shown, 2);
    // Only 0.1 s after the window has gone the tap is still swallowed. The next one, a second
    // later, has to close the lower window.
    game.Wait(0.1);
    Pointer::Tap(button);
    game.Wait(1);
    EXPECT_FALSE(below.IsDone()) << &show - kinds;
    Pointer::Tap(button);
    game.Await(below, 1);
  }
}

TEST(RewardDisplay, NoTapsThatWereMeantForARewardTurnThePageBeneath) {
  // Each pair is the time of the first tap and the number of taps, 0.25 s apart. They start from
  // 0.3 s, when the coins have just come up, to 1.7 s, around the time at which they go by
  // themselves. With {1.7, 5} the taps fall at 1.7, 1.95, 2.2, 2.45 and 2.7 s, and none of them
  // may reach the tab.
  for (const auto& [after, taps] : {std::pair{0.6, 1}, {0.3, 5}, {0.8, 1}, {0.9, 5}, {1.6, 1}, {1.7, 5}}) {
    SCOPED_TRACE(after);
    MainScreen game;
    // Found before the display covers the tab, because the taps are to fall exactly where the page
    // would be turned.
    const Vec2 tab = *game.Sight().TryReach(*game.Find("heroTab"));
    auto showing = PanelManager::Instance()->ShowReward(CoinReward(70), "");
    game.Wait(after);
    for (int tap = 0; tap < taps; ++tap) {
      Pointer::Tap(tab);
      game.Wait(0.25);
    }
    // Together with the last wait in the loop this makes 0.85 s without a tap, after which the
    // page has to listen again.
    game.Wait(0.6);
    EXPECT_TRUE(showing.IsDone());
    EXPECT_FALSE(game.Ui().Tabs().IsShow(E_CommonMenu::Character));
    // Without this last tap the test would also pass if the point missed the tab altogether.
    Pointer::Tap(tab);
    game.Wait(0.6);
    EXPECT_TRUE(game.Ui().Tabs().IsShow(E_CommonMenu::Character));
  }
}

// The counterpart of the tests before it: ignoring taps for a moment after a window has gone must
// not be drawn out by further taps. 25 taps at 0.2 s give 5 s for three windows that lie on one
// another, with their buttons in the same place.
TEST(RewardDisplay, WhoGoesOnTappingQuicklyGetsThroughAllTheSame) {
  TestGame game;
  std::vector<Task<>> windows;
  for (int i = 0; i < 3; ++i) windows.push_back(PopupExtension::ShowOkText(App::Popup(), "More"));
  game.Wait(1);
  const Vec2 button = *game.Sight().TryReach(*game.Find("ok"));
  for (int tap = 0; tap < 25; ++tap) {
    Pointer::Tap(button);
    game.Wait(0.2);
  }
  for (auto& window : windows) EXPECT_TRUE(window.IsDone());
}

TEST(RewardDisplay, NewsThatFollowsARewardStaysForAMomentAndThenGoesWithATapAnywhere) {
  // The time counts from the tap that closes the coins, and the second value tells whether the
  // news survives the next tap. Somewhere between 0.5 s and 0.8 s it begins to listen.
  for (const auto& [after, stays] : {std::pair{0.3, true}, {0.5, true}, {0.8, false}, {1.3, false}}) {
    SCOPED_TRACE(after);
    MainScreen game;
    const Vec2 tab = *game.Sight().TryReach(*game.Find("heroTab")), middle = Vec2(Interface::ScreenSize()) * 0.5f;
    // The news opens only when the reward's task has ended, as where one follows the other in
    // play. Its closing 0 means that it doesn't go by itself, so a tap alone can have removed it.
    const auto show = []() -> Task<> {
      co_await PanelManager::Instance()->ShowReward(CoinReward(70), "");
      co_await OpenWindow<ContentsOpenPopup>("Shop", "The shop is open.", 0);
    };
    auto showing = show();
    game.Wait(0.8);
    Pointer::Tap(middle);
    game.Wait(after);
    // This falls outside the window, on the tab beneath. Whether it closes the news or is ignored,
    // it may not turn the page as well.
    Pointer::Tap(tab);
    game.Wait(1);
    EXPECT_EQ(App::Popup()->IsPopup(), stays);
    EXPECT_FALSE(game.Ui().Tabs().IsShow(E_CommonMenu::Character));
  }
}

TEST(RewardDisplay, ChestsWithEquipmentComeFirstAndCellsAreReused) {
  TestGame game;
  const auto gem = New<DataRewardItem>(E_ItemType::Gem, 3);
  const RewardDisplay::Rewards rewards{CoinReward(2), RewardInChest(E_ItemType::Equip, 11101), gem,
                                       RewardInChest(E_ItemType::Skill, 101), RewardInChest(E_ItemType::Equip, 11201)};
  // The task is dropped because the cells are looked at straight away, with no time passed: they
  // must have been filled within the call itself.
  PanelManager::Instance()->ShowRewardMulti(rewards, "", false).Forget();
  const auto cells = GridCells();
  ASSERT_EQ(cells.size(), 5u);
  // The numbers are places in `rewards`, in the order in which the cells should show them. The
  // equipment chests 1 and 4 move to the front and keep their order, then 0, 2 and 3 follow in
  // theirs. The chest with a skill at 3 is not moved up.
  for (size_t place = 0; size_t given : {1, 4, 0, 2, 3}) {
    auto& shown = *cells[place++]->DataReward();
    EXPECT_EQ(std::pair(shown.ItemType(), shown.ItemId()),
              std::pair(rewards[given]->ItemType(), rewards[given]->ItemId()));
  }
  // Cell 0 holds a chest and plays its opening, while cell 2 holds the coins and has nothing to
  // open.
  EXPECT_TRUE(cells[0]->IsOpenAnimaion() && !cells[2]->IsOpenAnimaion());
  game.Wait(1);
  EXPECT_TRUE(game.Shows("reward[4]/skill") && !game.Shows("chest"));
  DismissRewards(game);

  PanelManager::Instance()->ShowRewardMulti({CoinReward(8), gem, CoinReward(9)}, "", false).Forget();
  // Three rewards fill two cells, as both lots of coins are joined: 8 + 9 = 17. The handles must
  // be those of the first display, so cells are refilled and not made anew.
  EXPECT_EQ(GridCells(), (std::vector{cells[0], cells[1]}));
  EXPECT_EQ(cells[0]->DataReward()->ItemValue(), 17);
}

TEST(RewardDisplay, ItemsGoByThemselvesAlsoWhereAFallenBossHadThemInAPouch) {
  TestGame game;
  auto token = RewardInChest(E_ItemType::Item, 302), gems = New<DataRewardItem>(E_ItemType::Gem, 3);
  // From here on the token has to count as plain goods, alone or beside gems, and leave within 4 s
  // without a tap. An equipment chest would wait for one.
  token->HideTreasure();
  for (auto& rewards : {RewardDisplay::Rewards{token}, {token, gems}}) {
    auto showing = PanelManager::Instance()->ShowRewardMulti(rewards, "", true);
    game.Await(showing, 4);
  }
}

TEST(RewardDisplay, TheEndOfAScoredBattleOpensTheChestsThatItHasWon) {
  TestGame game;
  // A story that has its stamp is no longer due, so none should come up over the results.
  PlaySession::CurrentUser()->AddStoryStamp(int32_t(E_StoryStamp::FirstDefence));
  const RewardDisplay::Rewards won{CoinReward(2), RewardInChest(E_ItemType::Equip, 11101)};
  auto panels = PanelManager::Instance();
  for (auto& show : std::vector<std::function<Task<>()>>{
           [&] { return panels->MakeResult<DefenceResultPanel>()->InitializeAsync(7, won, false); },
           [&] { return panels->MakeResult<NoDieBossResultPanel>()->InitializeAsync(7, 1, 0.001f, won, false); }}) {
    auto shown = show();
    // No tap is given in these 4 s: the chest has to open by itself, and the back key then closes
    // the results.
    game.Wait(4);
    EXPECT_TRUE(game.Shows("equip") && !game.Shows("chest"));
    game.Back();
    game.Await(shown, 1);
  }
}

TEST(RewardDisplay, ATapOpensTheRestOfADrawAndAnOfferIsTheAnswer) {
  TestGame game;
  RewardDisplay::Rewards rare;
  for (int i = 0; i < 10; ++i) rare.Add(New<DataRewardItem>(E_ItemType::Equip, 11401, 1));
  auto once = New<DataShop>(ShopMaster::GetList()[0]), more = New<DataShop>(ShopMaster::GetList()[1]);

  // The three ways out of a draw: the first offer, the second, or closing, which answers null.
  // What the task returns must be the very offer that was passed in.
  for (auto& [tap, answer] :
       {std::pair<std::string, Ref<DataShop>>{"again[1]", more}, {"again[0]", once}, {"dismiss", nullptr}}) {
    auto draw = PanelManager::Instance()->ShowRewardMultiForGacha(once, more, rare, "", false);
    game.Wait(0.8);
    // All ten rewards are alike, so the difference between the first and the last cell comes from
    // the state of the cells and not from what they hold.
    EXPECT_TRUE(!GridCells().front()->IsRare() && GridCells().back()->IsRare());
    EXPECT_FALSE(game.Shows("again"));
    EXPECT_EQ(game.TextOf("dismiss"), "Tap to open");
    // The first tap doesn't close anything but turns over the cards that are left. The offers
    // appear only after that, so they can't be taken by a tap meant for the opening.
    game.Tap("dismiss");
    game.Wait(0.3);
    EXPECT_FALSE(game.Shows("rareCover"));
    game.TapAndGo(tap);  // still meant for the cards
    game.Wait(0.5);
    EXPECT_FALSE(draw.IsDone());
    EXPECT_EQ(game.TextOf("dismiss"), "Tap to close");
    // The same target was tapped half a second ago without effect. Now that the cards have been
    // open for a moment, the tap counts.
    game.Tap(tap);
    EXPECT_EQ(game.Await(draw, 1), answer);
  }
}

TEST(RewardDisplay, ThirtyCardsAreSeenAtOnceAndOnlyMoreScroll) {
  TestGame game;
  for (auto [count, scrolls] : {std::pair{30, false}, {45, true}}) {
    RewardDisplay::Rewards cards;
    for (int i = 0; i < count; ++i) cards.Add(New<DataRewardItem>(E_ItemType::Equip, 11401, 1));
    auto offer = New<DataShop>(ShopMaster::GetList()[0]);
    auto draw = PanelManager::Instance()->ShowRewardMultiForGacha(offer, offer, cards, "", false);
    game.Wait(0.5);
    game.Tap("dismiss");
    game.Wait(1);
    // A range above zero means that the content is taller than its view. 30 cards have to fit, and
    // 45 may scroll but still must not run under the offers' buttons.
    EXPECT_EQ(game.Find("multi")->Get<ScrollView>()->Range().y > 0, scrolls) << count;
    EXPECT_FALSE(ScreenArea::Overlap(ScreenArea::Of(*game.Find("multi")), ScreenArea::Of(*game.Find("again[0]"))));
    game.Tap("dismiss");
    game.Await(draw, 1);
  }
}

TEST(RewardDisplay, TenPrizesStandInTwoRowsOfFive) {
  TestGame game;
  RewardDisplay::Rewards prizes;
  for (int i = 0; i < 10; ++i) prizes.Add(New<DataRewardItem>(E_ItemType::Equip, 11401, 1));
  auto show = PanelManager::Instance()->ShowRewardMulti(prizes, "", false);
  game.Wait(1.5);
  auto height = [&](int place) { return game.Find(Format("multi/reward[{0}]", place))->Position().y; };
  // Places count from zero, so 0 to 4 are the first row and 5 to 9 the second. Height grows
  // upwards. With six in a row, place 5 would stand level with place 0 and the next check would
  // fail.
  EXPECT_EQ(height(4), height(0));
  EXPECT_LT(height(5), height(0));
  EXPECT_EQ(height(9), height(5));
  game.Back();
  game.Await(show, 2);
}

TEST(RewardDisplay, OverlappingDisplaysEndOneByOneFromTheTop) {
  TestGame game;
  auto panels = PanelManager::Instance();
  const auto pet = New<DataRewardItem>(E_ItemType::Pet, 1, 1), other = New<DataRewardItem>(E_ItemType::Pet, 2, 1);
  auto first = panels->ShowReward(pet, "");
  auto second = panels->ShowRewardMulti({pet, other}, "", false);
  auto third = panels->ShowRewardMultiForGacha(nullptr, nullptr, {pet, other}, "", false);
  // An empty list is done at once and puts no panel on the three that are open, so the count below
  // starts at three.
  EXPECT_TRUE(panels->ShowRewardMulti(RewardDisplay::Rewards(), "", false).IsDone());
  for (int left = 2; left >= 0; --left) {
    game.Wait(1.5);
    game.Back();
    game.Wait(0.3);
    // With `left` at 2 only the third has ended, at 1 the second as well, and at 0 all of them.
    // IsShowRewardPanel stays true until the lowest has gone.
    EXPECT_EQ((std::array{first.IsDone(), second.IsDone(), third.IsDone()}), (std::array{left < 1, left < 2, true}));
    EXPECT_EQ(panels->IsShowRewardPanel(), left > 0);
  }
}

TEST(RewardDisplay, NoneComesUpBeneathAnOpenWindow) {
  TestGame game;
  auto window = game.Open<DescPopup>("", "", 300);
  auto showing = PanelManager::Instance()->ShowReward(New<DataRewardItem>(E_ItemType::Pet, 1, 1), "");
  DismissRewards(game);
  // The dismissing tap ended the reward and not the window, so the reward must have been on top,
  // although the window was open first.
  EXPECT_TRUE(showing.IsDone() && !window.Answer.IsDone());
}

TEST(RewardDisplay, ADisplayOutlivesTheWindowThatOpenedIt) {
  TestGame game;
  auto window = game.Open<DescPopup>("", "", 300);
  // The display is put into the layer above the windows and not into the window, so hiding the
  // window halfway doesn't take it along.
  auto showing = PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), CoinReward(2), "");
  game.Await(window->HideAsync());
  game.Wait(2);
  EXPECT_TRUE(showing.IsDone());
  // Once its last display has gone, the layer's canvas must be switched off again.
  EXPECT_FALSE(PanelManager::AboveWindows()->GetAbove<Canvas>()->IsEnabled());
}

TEST(RewardDisplay, ATouchOpensTheDetailsUnlessTheOwnerTakesIt) {
  TestGame game;
  auto cell =
      Prefab::Load("Prefab/Piece/RewardCell")->CopyTo(PanelManager::Instance()->GetNode())->Get<RewardIconView>();
  // Fills the same cell anew, taps it and tells which window opened, or "" if it was none of the
  // three. A known window is closed again, so that the next call starts with a free screen. An
  // unknown one stays open.
  auto touch = [&](Ref<DataRewardItem> reward, RewardLook look = {}) {
    game.Await(cell->InitializeAsync(reward, look));
    game.Tap("cell");
    const Node& windows = App::Popup()->ContentsRoot().GetNode();
    const std::string opened = windows.GetBelow<ItemDetailPopup>()           ? "item"
                               : windows.GetBelow<EquipDetailPopup>()        ? "equip"
                               : windows.GetBelow<TreasureProbDetailPopup>() ? "odds"
                                                                             : "";
    if (!opened.empty()) game.Back();
    return opened;
  };

  EXPECT_EQ(touch(CoinReward(1)), "item");
  EXPECT_FALSE(game.Shows("count"));
  EXPECT_EQ(touch(RewardInChest(E_ItemType::Equip, 11101)), "equip");
  EXPECT_EQ(touch(RewardInChest(E_ItemType::Skill, 101), {.AsChest = true, .TellsOdds = true}), "odds");
  // No equipment has this number, so the tap must do nothing.
  EXPECT_EQ(touch(New<DataRewardItem>(E_ItemType::Equip, -5, 1)), "");
  // A shut chest that doesn't tell its odds opens a description, which `touch` doesn't know. That
  // is why the answer is empty though something is on the screen, and why the back key is needed
  // below.
  EXPECT_EQ(touch(RewardInChest(E_ItemType::Equip, 11101), {.AsChest = true}), "");
  EXPECT_TRUE(game.Shows(Localize::Get("TreasureDesc_1")));
  game.Back();

  // The setting belongs to the cell and outlasts the filling that `touch` does each time.
  cell->SetDisableButtonDetail(true);
  EXPECT_EQ(touch(RewardInChest(E_ItemType::Equip, 11101)), "");
  cell->OnClick();
  EXPECT_EQ(touch(CoinReward(1)), "");
  // False means that the owner has not taken the touch, so the details open again, even though
  // they were disabled above.
  cell->SetInjectButtonEvent([] { return false; });
  EXPECT_EQ(touch(CoinReward(1)), "item");
}

TEST(RewardDisplay, AWonRuneIsExplainedAndNotThePieceOfItsNumber) {
  TestGame game;
  auto rune = New<DataRewardItem>(E_ItemType::Equip, 17101, 1);
  const uint32_t uid = New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rune);
  // A piece of equipment must exist under the number that the rune got. Only then would a cell
  // that looks among the wrong things find that piece and explain it instead.
  ASSERT_TRUE(New<UserEquipUseCase>()->GetModel(uid));  // they are counted apart
  auto cell =
      Prefab::Load("Prefab/Piece/RewardCell")->CopyTo(PanelManager::Instance()->GetNode())->Get<RewardIconView>();
  game.Await(cell->InitializeAsync(rune, {}));
  game.Tap("cell");
  EXPECT_TRUE(game.Shows(DataEquip::Create(17101)->Name()));
}

TEST(RewardDisplay, APanelIsKeptUntilItIsDestroyedAndAStoryIsDueOnce) {
  TestGame game;
  auto panels = PanelManager::Instance();
  EXPECT_FALSE(panels->Find<RewardPanel>());
  // GetPanel makes the panel at the first call and hands out the same one afterwards, while Make
  // gives a new one that isn't kept. After a Destroy, GetPanel must notice that its panel is gone
  // and make another.
  auto kept = panels->GetPanel<RewardPanel>();
  EXPECT_EQ(panels->GetPanel<RewardPanel>(), kept);
  EXPECT_NE(panels->Make<RewardPanel>(), kept);
  kept->GetNode().Destroy();
  EXPECT_TRUE(panels->GetPanel<RewardPanel>());

  EXPECT_TRUE(PanelManager::IsStoryDue("FirstLab", 1000003));
  // The story's name is compared with its capitals, and a name that isn't found is not due.
  EXPECT_FALSE(PanelManager::IsStoryDue("firstlab", 1000003));
  PlaySession::CurrentUser()->AddStoryStamp(1000003);
  EXPECT_FALSE(PanelManager::IsStoryDue("FirstLab", 1000003));
  // A stamp of 0 doesn't hold the story back, even after it has been marked with its own stamp.
  EXPECT_TRUE(PanelManager::IsStoryDue("FirstLab", 0));
}

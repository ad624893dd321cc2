/*
 * Plays through what follows a battle: the offer to continue, the advice after a defeat, the
 * result panels and the granting of what was earned. The tests first set up the player's gems,
 * coins, items or stages, then open a window or panel and compare its answer with what has changed
 * in the account. Such changes stay within the running TestGame, which is why tests that try
 * several cases make a new game for each. The panels return tasks as the reward displays do, and
 * many checks are about the moment from which a tap or the back key may end them.
 */
#include <gmock/gmock.h>

#include "TestGame.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/TutorialBox.h"
#include "domain/TestRows.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/growth/GearGrowth.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/store/AdManager.h"
#include "domain/store/IAdBase.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureRepository.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/stage/WorldMaster.h"
#include "tools/driver/Screen.h"
#include "tools/players/SampleGear.h"
#include "ui/ScriptedAdverts.h"
#include "ui/main/PanelManager.h"
#include "ui/mission/OfflineRewardPopup.h"
#include "ui/modes/league/LeagueResultPanel.h"
#include "ui/reward/EarnedRewards.h"
#include "ui/reward/RewardPanel.h"
#include "ui/reward/result/BattleContinueUseCase.h"
#include "ui/reward/result/DontGiveUpPopup.h"
#include "ui/reward/result/GameResultPanel.h"
#include "ui/reward/result/ModeResultPanels.h"

namespace {
// Reads the running session, so it can only be called once a game exists.
Ref<DataWorld> SessionWorld() { return App::Session()->SceneParam()->DataWorld; }
}  // namespace

TEST(BattleContinue, TakesOnePriceAndAnswersItsHitPoints) {
  struct Case {
    int32_t Gems, Items;
    bool IsWatched;
    const char* Button;
    int32_t Hp, GemsLeft, ItemsLeft;
  };
  // Gems cost 50, so 120 leaves 70, and 49 is one too few and stays untouched. An item goes from 2
  // to 1 and leaves the gems alone. A watched advert gives 300 hit points and not 500. An advert
  // that is broken off and the closing button both give 0 and cost nothing.
  for (auto wanted : {Case{120, 0, true, "gems", 500, 70, 0},
                      {49, 0, true, "gems", 0, 49, 0},
                      {120, 2, true, "item", 500, 120, 1},
                      {0, 0, true, "advert", 300, 0, 0},
                      {0, 0, false, "advert", 0, 0, 0},
                      {120, 2, true, "close", 0, 120, 2}}) {
    SCOPED_TRACE(wanted.Button);
    TestGame game;
    OfferAdverts(wanted.IsWatched);
    auto user = PlaySession::CurrentUser();
    user->Saved().FreeGem = wanted.Gems;
    App::Repository()->Item()->Set(New<UserItemEntity>(14, wanted.Items));
    auto offer = New<BattleContinueUseCase>()->ContinueAsync(SessionWorld(), user, true, 12, 60);
    // The countdown has reached zero by now, yet neither that nor the back key may end the offer,
    // since the button is pressed only afterwards.
    game.Wait(12);
    game.Back();
    EXPECT_EQ(game.TextOf("countdown"), "0");
    // The second tap must not pay again: 120 gems would be enough for two prices and would then
    // leave 20 instead of 70.
    game.DoubleTap(wanted.Button);
    game.Wait(1);
    // Where the choice led to a message instead of an answer, the message has to be confirmed
    // before the offer can end.
    if (!offer.IsDone()) game.Tap("ok");
    EXPECT_EQ(game.Await(offer), wanted.Hp);
    EXPECT_EQ(user->Gem(), wanted.GemsLeft);
    EXPECT_EQ(App::Repository()->Item()->Get(14)->Count, wanted.ItemsLeft);
    EXPECT_FALSE(App::Popup()->IsPopup());
  }
}

TEST(BattleContinue, IsNotOfferedWithoutMeansAndRunsOutInARaid) {
  TestGame game;
  auto user = PlaySession::CurrentUser();
  user->Saved().FreeGem = 0;
  App::Repository()->Item()->Set(New<UserItemEntity>(14, 0));
  // With no gems, no items and false given as the third argument there is nothing to choose from,
  // so the task is done at once and no window opens.
  EXPECT_TRUE(New<BattleContinueUseCase>()->ContinueAsync(SessionWorld(), user, false, 0, 0).IsDone());

  auto raid = New<DataWorld>(WorldMaster::By<&WorldMaster::WorldType>("Raid").First(), 1, 1);
  auto offer = New<BattleContinueUseCase>()->ContinueAsync(raid, user, true, 0, 0);
  // In a raid the offer ends by itself, between 4.5 s and 6.5 s, and answers 0 hit points. In the
  // ordinary world above it was still open after 12 s.
  game.Wait(4.5);
  EXPECT_FALSE(offer.IsDone());
  EXPECT_EQ(game.Await(offer, 2), 0);
}

TEST(OfflineRewardPopup, OnlyAWatchedAdvertOrTheClaimClosesIt) {
  for (bool isWatched : {true, false}) {
    TestGame game;
    auto adverts = OfferAdverts(isWatched);
    auto window = game.Open<OfflineRewardPopup>(10, 500, 0, 30);
    game.Back();
    // The back key before this must leave the window open, and the double tap may start only one
    // advert, as the counter shows.
    game.DoubleTap("advert");
    game.Wait(1.5);
    EXPECT_EQ(adverts->Shown, 1);
    // An advert that was broken off leaves the window as it was, so the reward can still be
    // claimed. The answer tells whether the advert was watched: true closes the window at once,
    // false comes with the claim.
    EXPECT_EQ(window.Answer.IsDone(), isWatched);
    if (!isWatched) game.Tap("claim");
    EXPECT_EQ(game.Await(window.Answer), isWatched);
  }
}

TEST(DefeatAdvice, OffersWhatFitsThePlayerAndClosesByItselfInAutoBattle) {
  using enum DontGiveUpPopup::Route;
  auto pick = [] { return DontGiveUpPopup::Advise(PlaySession::CurrentUser(), PlaySession::CurrentHero()).Ways; };
  TestGame game;
  PlaySession::CurrentUser()->Saved().Coin = 0;
  // The coins are at zero, so improving equipment can't be advised either.
  EXPECT_THAT(pick(), testing::ElementsAre(Gacha));  // the others are still closed
  App::Repository()->Item()->Add(30, 1);
  EXPECT_THAT(pick(), testing::ElementsAre(Gacha)) << "one is too few for the hero to grow";
  App::Repository()->Item()->Add(30, 100);
  EXPECT_THAT(pick(), testing::ElementsAre(Gacha, Character));

  PlaySession::CurrentUser()->Saved().Coin = 100000;
  PlaySession::CurrentUser()->Saved().BestRecordStageIndex = 1;
  // A record in a later world opens the routes that were closed until now. With the coins given
  // above, each of them can also be of use.
  PlaySession::CurrentUser()->Saved().BestRecordWorld = PlaySession::CurrentUser()->Saved().LastWorld = 3;
  std::set<DontGiveUpPopup::Route> seen;
  // Each answer has four routes and the set ends with four as well, so the same four come every
  // time. Repeating it would bring out a fifth that appeared only now and then.
  for (int32_t i = 0; i < 30; ++i) {
    auto routes = pick();
    EXPECT_THAT(routes, testing::AllOf(testing::SizeIs(4), testing::Contains(Gacha)));
    seen.insert(routes.begin(), routes.end());
  }
  // A set sorts by the value of the enum, so this order says nothing about which route is advised
  // first.
  EXPECT_THAT(seen, testing::ElementsAre(EquipUpgrade, Gacha, Ascend, Dungeon)) << "a hero's growth helps least";
  // This setting fixes the order of the first three routes. The fourth is left open.
  SetConfig("GiveUpFixedTime", 600);
  EXPECT_THAT(pick(), testing::ElementsAre(EquipUpgrade, Gacha, Ascend, testing::_));
  // The last ascension now lies beyond the stage that was reached, so another would bring nothing.
  // Points that aren't spent bring the route back, because they are spent in the same place.
  PlaySession::CurrentUser()->UpdateLastAscendStage(10'000);
  EXPECT_THAT(pick(), testing::Not(testing::Contains(Ascend))) << "which would pay nothing";
  PlaySession::CurrentUser()->AddAscendPoint(1'000'000);
  EXPECT_THAT(pick(), testing::Contains(Ascend)) << "where points wait to be spent";
  PlaySession::CurrentUser()->UpdateLastAscendStage(0);

  App::FlashMemory()->SetAutoBattle(true);
  auto window = game.Open<DontGiveUpPopup>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  // Coins that arrive while the window is open must appear in it. It may not keep the amount from
  // its opening.
  PlaySession::CurrentUser()->UpdateCoin(4321);  // the battle goes on behind it
  EXPECT_TRUE(game.Shows("advice"));
  // This early back key is ignored: the window is still there 3 s later. It then goes by itself
  // within another 3 s, because auto battle is on.
  game.Back();
  game.Wait(3);
  EXPECT_EQ(game.TextOf("coin"), "4321");
  EXPECT_FALSE(window.Answer.IsDone());
  game.Await(window.Answer, 3);
}

TEST(DefeatAdvice, SpeaksOfWhatHelpsMostAndOnlyOfWhatCanBeHadNow) {
  // The fields with defaults are needed by a few rows only. Words holds how each line should
  // begin, in the order in which the lines should stand.
  struct Case {
    int64_t Coins, Points;
    int32_t LastAscension;
    std::vector<std::string> Words;
    int32_t InBag = 0;        // a better piece than the common one that the hero wears
    int32_t LevelsAhead = 0;  // of what the hero wears
    int64_t HeroPoints = 0;
    int32_t Upgrades = 0;  // levels of the ascension's attack
  };
  constexpr int32_t goodSword = 11201, goodHelmet = 12201, goodArmor = 13201, goodBoots = 14201;
  // A last ascension of 10'000 rules out the advice to ascend, and 0 allows it. Wearing a better
  // piece comes before spending coins, and coins before points. The sword shows the comparison:
  // with one level on the worn piece the better one is still stronger, with ten it no longer is,
  // and the advice falls away.
  for (const Case& wanted : {Case{0, 3, 10'000, {}},  // a level costs five
                             {0, 6000, 10'000, {"Spend your 6,000"}},
                             {100'000, 6000, 10'000, {"Spend your coins", "Spend your 6,000"}},
                             {100'000, 3, 0, {"Spend your coins", "Ascend now for"}},
                             {100'000, 3, 10'000, {"Put on the stronger", "Spend your coins"}, goodHelmet},
                             {0, 3, 10'000, {"Put on the stronger"}, goodHelmet},
                             {0, 3, 10'000, {"Put on the stronger"}, goodArmor},
                             {0, 3, 10'000, {"Put on the stronger"}, goodBoots},
                             {0, 3, 10'000, {"Put on the stronger"}, goodSword, 1},
                             {0, 3, 10'000, {}, goodSword, 10},
                             {0, 3, 10'000, {}, 0, 0, 300, 1},   // a stat costs more
                             {0, 3, 10'000, {}, 0, 0, 124'914},  // it would strengthen nothing
                             {0, 6000, 10'000, {"Spend your 6,000", "Spend your 124,914 Hero"}, 0, 0, 124'914, 1}}) {
    TestGame game;
    auto user = PlaySession::CurrentUser();
    user->Saved().BestRecordWorld = user->Saved().LastWorld = 3;
    user->Saved().Coin = wanted.Coins;
    user->AddAscendPoint(wanted.Points);
    user->UpdateLastAscendStage(wanted.LastAscension);
    App::Repository()->Item()->Add(Ascension::StatusPointItem(), wanted.HeroPoints);
    const auto upgrades = New<UserAscendUpgradeUseCase>();
    const auto attack = upgrades->GetModel(1);
    // Most rows pass 0 here and leave the attack as it was. The hero points are mentioned only
    // where it has a level, since without one a stat would have nothing to strengthen.
    attack->Upgrade(wanted.Upgrades);
    upgrades->Update(attack);
    if (wanted.InBag > 0) {
      // 100 less gives the common piece for the same slot: 12201 becomes 12101. The hero wears
      // that one and the better piece goes into the bag.
      SampleGear::Wear(wanted.InBag - 100);
      SampleGear::Give(wanted.InBag, 1);
    }
    const auto weapon = PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon);
    // Only the weapon gains levels, so LevelsAhead has a meaning only in the rows with the sword.
    for (int32_t i = 0; i < wanted.LevelsAhead; ++i) weapon->LevelUp();
    New<UserEquipUseCase>()->Update(weapon);
    game.Open<DontGiveUpPopup>(user, PlaySession::CurrentHero());
    std::vector<std::string> words;
    // The next name comes from the number of lines read so far: after one line it is "advice[1]".
    // The loop ends at the first line that isn't shown, also when there is none at all.
    for (std::string line = "advice[0]"; game.Shows(line); line = Format("advice[{0}]", std::ssize(words)))
      words.push_back(game.TextOf(line));
    const auto begins = [](auto& line, auto& words) { return line.starts_with(words); };
    // Only the beginnings are compared, but the number of lines must match too, so one line too
    // many fails as well.
    EXPECT_TRUE(std::ranges::equal(words, wanted.Words, begins)) << testing::PrintToString(words);
    const auto speaksOf = [&](auto word) {
      return std::ranges::any_of(words, [&](auto& line) { return line.contains(word); });
    };
    EXPECT_EQ(game.Shows("upgrade"), speaksOf("gear"));
    // "scen" is found in "Ascend" as well as in "ascension", whatever the first letter looks like.
    // The check goes one way only: the button may be there without a line about it.
    EXPECT_TRUE(game.Shows("ascend") || !speaksOf("scen"));
  }
}

TEST(DefeatAdvice, KnowsThatLevelsWhichSkillsAddMakeNoLevelDearer) {
  TestGame game;
  const auto hero = PlaySession::CurrentHero();
  for (auto& worn : hero->Equips()) {
    // Empty slots are null. Each piece that is worn gets 50 levels from skills, which are not
    // levels that were paid for.
    if (worn) worn->DataEquip()->AddLevelByEquipSkill(50);
  }
  // The coins cover exactly one level of the weapon. Had the advice counted the added levels into
  // the price, it would find too few coins and leave the route out.
  PlaySession::CurrentUser()->Saved().Coin = GearGrowth::PriceOfLevel(*hero->GetEquip(E_EquipSlot::Weapon));
  EXPECT_THAT(DontGiveUpPopup::Advise(PlaySession::CurrentUser(), hero).Ways,
              testing::Contains(DontGiveUpPopup::Route::EquipUpgrade));
}

TEST(DefeatAdvice, PointsAtTheSlotOfTheBetterPiece) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  Starts::SkipStory(game);
  constexpr int32_t epicRing = 15401;
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())
      ->Apply(New<DataRewardItem>(E_ItemType::Equip, epicRing, 1));
  game.Open<DontGiveUpPopup>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  // The button must lead to the hero's sheet and mark the slot of the new ring, so the player sees
  // where the better piece belongs.
  game.Tap("upgrade");
  game.Wait(1);
  EXPECT_TRUE(game.Find("sheet/ring")->GetBelow<TutorialBox>());
}

TEST(ResultPanels, TheCountdownWaitsForTheDamageMeter) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  Starts::SkipStory(game);
  auto shown = PanelManager::Instance()->MakeResult<GameClearPanel>()->InitializeAsync(SessionWorld(), {}, 3725.9f, 7,
                                                                                       nullptr, true);
  game.Wait(2);
  // Minutes aren't turned into hours, and the rest of a second is cut off: 3725.9 s is 62 minutes,
  // or 3720 s, and 5 s.
  EXPECT_EQ(game.TextOf("time"), "62:05");
  // Nothing was found and null was given for the second reward, so neither section may be shown.
  EXPECT_FALSE(game.Shows("rewards") || game.Shows("first"));
  game.Tap("meter");
  // Long enough for the countdown to have run out if it went on behind the meter. After the back
  // key has closed the meter, the panel must end within 4 s without another tap.
  game.Wait(11);
  EXPECT_FALSE(shown.IsDone());
  game.Back();
  game.Await(shown, 4);
}

TEST(ResultPanels, EqualItemsStandTogetherAlsoWhereEachCameInAPouch) {
  TestGame game;
  auto pouch = New<UserTreasureEntity>();
  pouch->TreasureId = 8001;
  pouch->ItemType = int32_t(E_ItemType::Item);
  pouch->ItemId = 302;
  pouch->ItemValue = 1;
  // This constructor takes the number before the type, while other calls give the type first. The
  // two items here and one from each of the three pouches make the 5 that is expected in a single
  // cell.
  List<Ref<DataRewardItem>> found{New<DataRewardItem>(302, E_ItemType::Item, 2)};
  for (int32_t i = 0; i < 3; ++i) found.Add(New<DataRewardItem>(pouch, false));
  auto panel = PanelManager::Instance()->MakeResult<GameOverPanel>();
  panel->InitializeAsync(SessionWorld(), found, 5, 7, 0.5f, false).Forget();
  game.Wait(1);
  std::vector<int64_t> counts;
  for (auto& cell : panel->GetNode().GetAllBelow<RewardIconView>()) {
    // Cells that are switched off aren't on show and would falsify the list.
    if (cell->GetNode().IsSelfActive()) counts.push_back(cell->DataReward()->ItemValue());
  }
  EXPECT_THAT(counts, testing::ElementsAre(5));
}

TEST(ResultPanels, ADefeatIsDismissedOnlyAfterItsReveal) {
  TestGame game;
  const List<Ref<DataRewardItem>> chests{New<DataRewardItem>(1, E_ItemType::Treasure, 1),
                                         New<DataRewardItem>(1, E_ItemType::Treasure, 1)};
  auto shown =
      PanelManager::Instance()->MakeResult<GameOverPanel>()->InitializeAsync(SessionWorld(), chests, 5, 7, 0.5f, false);
  game.Wait(0.7);
  // Comes in the middle of the reveal and must be neither obeyed nor remembered: 10 s later the
  // panel is still open. The next back key then ends it at once, with no time in between.
  game.Back();
  game.Wait(10);
  EXPECT_FALSE(shown.IsDone());
  game.Back();
  EXPECT_TRUE(shown.IsDone());
}

TEST(ResultPanels, WhatComesByItselfTakesNoTapThatWasMeantForTheFight) {
  const List<Ref<DataRewardItem>> coins{New<DataRewardItem>(E_ItemType::Coin, 1201)};
  struct Case {
    const char* Button;
    std::function<Task<>()> Show;
  };
  for (auto& [name, show] :
       std::vector<Case>{{"rewards/reward",
                          [&] {
                            return PanelManager::Instance()->MakeResult<GameClearPanel>()->InitializeAsync(
                                SessionWorld(), coins, 5, 7, {}, false);
                          }},
                         {"rewards/reward",
                          [&] {
                            return PanelManager::Instance()->MakeResult<GameOverPanel>()->InitializeAsync(
                                SessionWorld(), coins, 5, 7, 0.5f, false);
                          }},
                         {"ok", [] { return PopupExtension::ShowOkText(App::Popup(), "News"); }}}) {
    SCOPED_TRACE(name);
    TestGame game({.Start = Starts::FirstWorldBattle});
    Starts::SkipStory(game);
    game.Wait(2);
    // Stands for a player who is still fighting as the window comes up.
    Pointer::Tap(Vec2(Interface::ScreenSize()) * 0.45f);  // a dash
    show().Forget();
    game.Wait(0.3);
    // Counts what lies in the layer above the windows. A tap on a reward adds its details, while
    // "ok" takes the message away, so the last check asks only for a difference.
    const auto windows = [] { return PanelManager::AboveWindows()->Children().size(); };
    const auto before = windows();
    const Vec2 button = *game.Sight().TryReach(*game.Find(name));
    // The first tap falls 0.3 s after the window came and must do nothing. The second, at 0.65 s,
    // hits the same point and has to work, which also proves that the point was right.
    Pointer::Tap(button);
    game.Wait(0.35);
    EXPECT_EQ(windows(), before);
    Pointer::Tap(button);
    game.Wait(0.35);
    EXPECT_NE(windows(), before);
  }
}

TEST(ResultPanels, TheBackKeyReachesNeitherTheBattleNorPastAWindowOnTop) {
  using Show = std::function<Task<>(PanelManager&)>;
  for (auto& show : std::vector<Show>{
           [](PanelManager& to) {
             return to.MakeResult<GameClearPanel>()->InitializeAsync(SessionWorld(), {}, 5, 7, {}, false);
           },
           [](PanelManager& to) {
             return to.MakeResult<GameOverPanel>()->InitializeAsync(SessionWorld(), {}, 5, 7, 0.5f, false);
           },
           [](PanelManager& to) { return to.MakeResult<DefenceResultPanel>()->InitializeAsync(7, {}, true); },
           [](PanelManager& to) {
             return to.MakeResult<NoDieBossResultPanel>()->InitializeAsync(7, 1, 0.001f, {}, true);
           },
           [](PanelManager& to) { return to.MakeResult<LeagueResultPanel>()->InitializeAsync({}); }}) {
    // Started in a battle, because there a back key that slips through would open the question
    // about leaving.
    TestGame game({.Start = Starts::FirstWorldBattle});
    Starts::SkipStory(game);
    PlaySession::CurrentUser()->AddStoryStamp(int32_t(E_StoryStamp::FirstDefence));
    auto shown = show(*PanelManager::Instance());
    // So early the panel doesn't take the key for itself yet, but it still has to keep it from the
    // battle.
    game.Wait(0.1);
    game.Back();
    game.Wait(0.5);
    EXPECT_FALSE(App::Popup()->IsPopup()) << "it asks whether to leave the battle";
    game.Wait(5);
    // By now a panel may have brought up a popup of its own. If it hasn't, one is laid on top, so
    // that the next back key always has a popup to close before the panel.
    if (!App::Popup()->IsPopup()) PopupExtension::ShowOkText(App::Popup(), "On top").Forget();
    game.Wait(1);
    game.Back();
    game.Wait(1);
    EXPECT_FALSE(App::Popup()->IsPopup() || shown.IsDone());
    game.Back();
    game.Wait(1);
    EXPECT_TRUE(shown.IsDone()) << (Screen().Names());
  }
}

TEST(EarnedRewards, EachLevelHasItsPanelAndThenWhatHasOpenedIsAnnounced) {
  TestGame game{{.Start = Starts::FirstWorldPlayer}};
  // Remembers what is open now, to be compared after the level-ups. It has to come before the
  // ascension count is raised, or the content which that opens would not be seen as new.
  App::Session()->Contents()->StampForDiff();
  PlaySession::CurrentUser()->Saved().AscendCount = 1;
  auto shown = EarnedRewards::ShowUserLevelUp(3, 6);
  // Going from 3 to 6 shows the levels that were gained, 4, 5 and 6, but not the one the player
  // started from.
  for (auto level : {"4", "5", "6"}) {
    game.Wait(1);
    EXPECT_EQ(game.TextOf("card/level"), level);
    game.Tap("next");
  }
  EXPECT_TRUE(App::Popup()->IsPopup());
  EXPECT_FALSE(game.Shows("card"));
}

TEST(EarnedRewards, TreasuresAreGrantedAndSavedOnceAndShownInBatches) {
  TestGame game;
  SetConfig("TreasureDivideCount", 2);
  auto treasures = TreasureGenerateSystem::GenerateByGroupId(8001, 5);
  for (auto& treasure : treasures) New<UserTreasureUseCase>()->Add(treasure);

  auto opened = EarnedRewards::RewardTreasure(treasures);
  // The same treasures given a second time are already gone, so the call ends at once and grants
  // nothing. The count of 5 and not 10 proves it.
  EXPECT_TRUE(EarnedRewards::RewardTreasure(treasures).IsDone());
  // Read back before a single panel was tapped: the rewards must be stored and the treasures
  // removed as soon as the call is made, so that leaving halfway loses nothing and grants nothing
  // twice.
  auto saved = RepositoryStoreLocal::Load();
  EXPECT_TRUE(saved->Treasure.empty());
  EXPECT_EQ(saved->Item.Find([](auto& item) { return item->ItemId == 302; })->Count, 5);

  int32_t batches = 0;
  Handle<RewardPanel> batch;
  // 20 tries keep the test from hanging if the panels never end.
  for (int32_t tries = 0; tries < 20 && !opened.IsDone(); ++tries) {
    const auto shown = PanelManager::AboveWindows()->GetBelow<RewardPanel>();
    // A new batch is recognised by its new panel. Five treasures at two in a batch give 2 + 2 + 1,
    // so three changes are expected. A moment without a panel between two batches would be counted
    // as well.
    if (std::exchange(batch, shown) != shown) ++batches;
    game.Wait(2);
    // A treasure that is still shut has to be tapped, while the back key takes what is already
    // open further.
    game.Shows("treasure") ? game.Tap("treasure") : game.Back();
  }
  EXPECT_EQ(batches, 3);
}

TEST(EarnedRewards, AChestWhosePieceHasLeftTheTablesHoldsSomethingElseOrWaits) {
  TestGame game;
  auto treasures = TreasureGenerateSystem::GenerateByGroupId(8001, 3);
  // The first two treasures get a piece that isn't in the tables, and the third stays whole. The
  // second also loses its own number below, so that nothing can take the place of its content.
  for (int32_t gone : {0, 1}) {
    treasures[gone]->ItemType = int32_t(E_ItemType::Equip);
    treasures[gone]->ItemId = 999'999;
  }
  treasures[1]->TreasureId = 999'999;  // nothing can be drawn for it
  for (auto& treasure : treasures) New<UserTreasureUseCase>()->Add(treasure);
  EarnedRewards::RewardTreasure(treasures).Forget();
  const auto saved = RepositoryStoreLocal::Load();
  // One item comes from the whole treasure and one was drawn in place of the piece that the first
  // had lost. The treasure for which nothing can be drawn stays in the save and is not thrown
  // away.
  EXPECT_EQ(saved->Item.Find([](auto& item) { return item->ItemId == 302; })->Count, 2);
  ASSERT_EQ(saved->Treasure.Count(), 1);
  EXPECT_EQ(saved->Treasure[0]->TreasureId, 999'999);
}

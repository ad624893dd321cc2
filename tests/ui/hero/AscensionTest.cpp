/*
 * Plays an ascension from its window into the battle that follows, and the shop where its points
 * are spent. OpenAscension works out how the player should stand afterwards, and Standing::Now
 * tells how they do stand, so most outcomes come down to comparing these values. One "ascend"
 * opens the window, a second brings the question and "yes" answers it. Around that answer the
 * tests disturb the battle, the scene, the network or the save, to see that an ascension happens
 * once and wholly or not at all.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "app/FaultyLine.h"
#include "app/scene/SceneMove.h"
#include "app/start/Game.h"
#include "base/App.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupManager.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/item/EquipMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "ui/ascension/AscendPopup.h"
#include "ui/ascension/AscendStatusUpPopup.h"
#include "ui/ascension/ExchangePopup.h"
#include "ui/hero/HeroGame.h"
#include "ui/main/IScreenMoves.h"

namespace {
constexpr int32_t statusPoints = 7;

/// What an ascension changes, as it is stored.
struct Standing {
  // Now and OpenAscension fill these members by position, so a new or moved one has to be changed
  // in both.
  int32_t Ascensions, Stage, Points, WeaponLevel;
  int64_t StatusPoints;
  // One differing member makes two standings unequal, so a single comparison catches an ascension
  // that was carried out in part.
  bool operator==(const Standing&) const = default;

  static Standing Now() {
    auto user = New<UserDataUseCase>()->GetModel();
    // The weapon is the first entry of the hero's equips. Its level is then read from the
    // equipment repository and not from the hero's model.
    const uint32_t weapon = App::Repository()->Character()->Get(user->CurrentCharacterUid())->Equips[0];
    return {user->AscendCount(), DataWorld::GetStageCount(user->LastWorld(), user->LastStageIndex()),
            user->AscendPoint(), App::Repository()->Equip()->Get(weapon)->Level, HeroGame::Held(statusPoints)};
  }
};

// The commas have to go first, since stoi stops at the first character that is no digit: "1,250"
// would be read as 1.
int32_t PromisedIn(Driver& game, const std::string& name) {
  std::string text = game.TextOf(name);
  std::erase(text, ',');
  return std::stoi(text);
}

/// Opens the window, and tells how the player should stand afterwards.
Standing OpenAscension(HeroGame& game) {
  // Opens the window and leaves it open. The button that the tests tap next has the same name but
  // stands inside it.
  game.Tap("ascend");
  Starts::SkipStory(game);
  const Standing before = Standing::Now();
  auto keeps = [](int32_t count, E_GlobalConfig rate) { return float(count) * GlobalConfigMaster::GetFloat(rate); };
  // The stage count is cut down and the weapon level rounded, and neither falls below 1. At a rate
  // of 0.5, a stage count of 25 would give 12, and one of 1 would give 0 and so become 1. Both
  // kinds of points are added as the window shows them.
  return {before.Ascensions + 1, std::max(int32_t(keeps(before.Stage, E_GlobalConfig::AscendBackStageRate)), 1),
          before.Points + PromisedIn(game, "rewards/points"),
          std::max(RoundEven(keeps(before.WeaponLevel, E_GlobalConfig::AscendResetRate)), 1),
          before.StatusPoints + PromisedIn(game, "rewards/statusPoints")};
}
}  // namespace

TEST(Ascension, GivesWhatItsWindowPromisedAndLeadsIntoTheBossRush) {
  AscensionGame game;
  const Standing promised = OpenAscension(game);
  ASSERT_GT(promised.Points, Standing::Now().Points);
  // Both have to survive the ascension, whereas the hero's level in battle starts over.
  const int32_t growLevel = game.Model()->GrowLevel(), record = game.User()->BestRecordStageTotal();
  game.Tap("ascend");
  const auto [world, index] = DataWorld::GetStageToWorld(record + 1);  // where the rush ends, and the hero stands
  EXPECT_THAT(game.TextOf("desc"), testing::HasSubstr(Format("up to stage {0}-{1}.", world, index)));
  // Leaving the question must change nothing, and the window beneath stays ready for the next
  // attempt.
  game.Back();
  EXPECT_EQ(game.User()->AscendCount(), 0);

  // Both steps are tapped twice, because a second run would add more points and another ascension
  // than were promised.
  game.DoubleTap("ascend");
  game.DoubleTap("yes");
  game.Wait(1);
  EXPECT_EQ(Standing::Now(), promised);
  EXPECT_LT(game.User()->Coin(), 100);  // what has fallen since

  // Taps away what is shown between the ascension and the rush, for at most 60 times half a
  // second, or 30 seconds.
  for (int32_t i = 0; i < 60 && !game.Battle().IsBossRushMode(); ++i) {
    Pointer::Tap({540, 100});
    game.Wait(0.5);
  }
  Starts::WaitForBattle(game);
  ASSERT_TRUE(game.Battle().IsBossRushMode());
  EXPECT_LE(game.OnField()->DataHero()->Level(), 2);
  EXPECT_EQ(game.Model()->GrowLevel(), growLevel);
  EXPECT_EQ(game.User()->BestRecordStageTotal(), record);
}

TEST(Ascension, GivesUpARunThatHasWonNothingForNothing) {
  AscensionGame game;
  // Sets the stage of the last ascension to the present one, so nothing has been won since and the
  // window promises no points. Stage and weapon level still fall.
  game.User()->UpdateLastAscendStage(DataWorld::GetStageCount(game.User()->LastWorld(), game.User()->LastStageIndex()));
  Standing promised = OpenAscension(game);
  const Standing before = Standing::Now();
  promised.Ascensions = before.Ascensions;  // their number opens gear and abilities
  int32_t counted = 0;
  // Listeners must hear nothing of a run that is given up, so the counter has to stay at 0.
  auto subscription = App::Session()->OnAscend().Subscribe([&](int32_t) { ++counted; });
  game.Tap("ascend");
  game.Tap("yes");
  game.Wait(1);
  EXPECT_EQ(Standing::Now(), promised);
  EXPECT_EQ(Standing::Now().Points, before.Points);
  EXPECT_EQ(counted, 0);
}

TEST(Ascension, WaitsForAnIdleStageThatJustBeginsAnew) {
  AscensionGame game;
  OpenAscension(game);
  game.Tap("ascend");
  // During this phase "yes" is accepted but not carried out. The count rises only after the battle
  // has been prepared anew and is fighting.
  game.Battle().Enter(BattlePhase::Moving);
  game.TapAndGo("yes");
  game.Wait(1);
  EXPECT_EQ(game.User()->AscendCount(), 0);
  game.Battle().PrepareAnew();
  game.Battle().Enter(BattlePhase::Fighting);
  game.Wait(1);
  EXPECT_EQ(game.User()->AscendCount(), 1);
}

TEST(Ascension, WaitsForTheNextBattleWhereTheOneBehindTheQuestionIsBeingLeft) {
  AscensionGame game;
  const Standing promised = OpenAscension(game);
  game.Tap("ascend");
  // The button's position is looked up while it can still be reached, so that the tap can be made
  // by place as soon as the change of scene has begun.
  const Vec2 yes = *game.Sight().TryReach(*game.Find("yes"));
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  Pointer::Tap(yes);
  game.WaitUntil([&] { return game.User()->AscendCount() > 0; });
  game.Wait(3);
  EXPECT_EQ(Standing::Now(), promised);
  EXPECT_EQ(game.Battle().SceneParam()->UserModel, game.User()) << "or nothing that this battle brings is kept";
}

TEST(Ascension, LeadsIntoNoRushFromABattleThatIsLeftForTheTitle) {
  AscensionGame game;
  // Without rewards to look at, the rush follows at once.
  game.User()->UpdateLastAscendStage(DataWorld::GetStageCount(game.User()->LastWorld(), game.User()->LastStageIndex()));
  OpenAscension(game);
  game.Tap("ascend");
  game.TapAndGo("yes");
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Moving; });
  // Leaves at the very moment when the rush would follow. The five seconds below give a leftover
  // step the time to start it or to clear the message away.
  IScenes::Current().LeaveBattle();
  PopupExtension::ShowLast(App::Popup(), "Maintenance").Forget();
  game.Wait(5);
  EXPECT_FALSE(game.Battle().IsBossRushMode());
  EXPECT_TRUE(game.Shows("Maintenance"));
  game.Tap("ok");
}

TEST(Ascension, TakesNobodyOutOfADungeonThatHasBegunBehindTheQuestion) {
  AscensionGame game;
  OpenAscension(game);
  const Standing before = Standing::Now();
  game.Tap("ascend");
  const int32_t dungeon = WorldMaster::By<&WorldMaster::WorldType>("Defence").First()->World;
  IScreenMoves::Current().MoveToSceneForSpecialWorld(dungeon).Forget();
  // Existence is asked first, because between two scenes there may be no battle whose world could
  // be compared.
  const auto isThere = [&] { return BattleManager::IsExist() && game.Battle().DataWorld()->World() == dungeon; };
  game.WaitUntil([&] { return isThere() && game.Battle().Phase() == BattlePhase::Fighting; }, 20, "the dungeon");
  game.TapAndGo("yes");
  game.Wait(3);
  EXPECT_EQ(Standing::Now(), before);
  EXPECT_TRUE(isThere());
  game.Back();
  game.Wait(1);
  EXPECT_FALSE(App::Popup()->IsPopup()) << "or nobody could play";
}

TEST(Ascension, DoesNotWaitBeyondTheTitle) {
  AscensionGame game;
  OpenAscension(game);
  const Standing before = Standing::Now();
  game.Tap("ascend");
  // Puts the ascension on hold, as in the test of the idle stage. The battle after the title is
  // being fought, so a request that outlived the title would be carried out there, and the
  // unchanged standing shows that it was dropped.
  game.Battle().Enter(BattlePhase::Moving);
  game.TapAndGo("yes");
  game.Wait(1);
  SceneMove::ToTitle();
  game.WaitUntil([&] { return game.Shows("start"); });
  game.TapAndGo("start");
  Starts::WaitForBattle(game);
  game.Wait(3);
  EXPECT_EQ(Standing::Now(), before);
}

TEST(Ascension, IsWholeOrHasNotHappenedWheneverTheGameIsKilled) {
  // Both outcomes must turn up, or the frame counts would lie on one side of the moment of saving
  // and prove little. If the timing shifts, move the dense part of the list, now 12 to 16, to the
  // new moment.
  bool sawNone = false, sawWhole = false;
  for (int32_t frames : {0, 8, 12, 13, 14, 15, 16, 30}) {
    AscensionGame game;
    const Standing promised = OpenAscension(game), before = Standing::Now();
    game.Tap("ascend");
    game.TapAndGo("yes");
    // Saving before each frame would put a half-changed state into the store, where the restart
    // would then find it.
    for (int32_t frame = 0; frame < frames; ++frame) {
      game.Battle().SaveRepositoryWithoutServer();  // as the battle may at any time
      game.Wait(Engine::StepSeconds);
    }
    game.Restart();
    sawNone |= Standing::Now() == before;
    sawWhole |= Standing::Now() == promised;
    EXPECT_TRUE(Standing::Now() == before || Standing::Now() == promised) << frames;
  }
  EXPECT_TRUE(sawNone && sawWhole);
}

TEST(Ascension, IsWholeThoughTheNetworkFails) {
  // Optional, because the line is built from the driver's server, which is at hand only inside the
  // restart. It is declared before the game and so destroyed after it.
  std::optional<FaultyLine> line;
  AscensionGame game;
  game.Restart({}, [&](Driver& driver) {
    line.emplace(driver.Server());
    // The callback itself does nothing. Its capture keeps the Game that talks through the line
    // alive for as long as the driver keeps the callback.
    driver.AtClose([game = std::make_shared<Game>(line->Address())] {});
    driver.WaitUntil([&] { return driver.Shows("start"); });
    driver.TapAndGo("start");
    Starts::WaitForBattle(driver);
  });
  Starts::SkipStory(game);
  const Standing promised = OpenAscension(game);
  game.Tap("ascend");
  // Spoiled only from here on, so that the start and the way to the question still have a working
  // line.
  line->Spoil(" HTTP");
  game.TapAndGo("yes");
  // Without this wait the test could pass although nothing had met the fault.
  game.WaitUntil([&] { return line->SpoiledCount() > 0; });
  game.Wait(5);
  game.Restart({}, Starts::FirstWorldBattle);
  EXPECT_EQ(Standing::Now(), promised);
  game.TakeErrors();
}

TEST(Ascension, AFailureHalfwayIsUndone) {
  // Throws at both of the calls it overrides. The two rounds below cover an ascension with rewards
  // and a run given up, which need not fail at the same call.
  struct FailingHalfway : IBattleProgress {
    List<Ref<DataRewardItem>> GetAscendEventItems() override { throw std::runtime_error("no passes"); }
    Task<bool> SaveRepository(bool, bool, bool) override { throw std::runtime_error("no save"); }
  };
  for (bool isGivenUp : {false, true}) {
    SCOPED_TRACE(isGivenUp);
    AscensionGame game;
    if (isGivenUp) {
      auto user = game.User();
      user->UpdateLastAscendStage(DataWorld::GetStageCount(user->LastWorld(), user->LastStageIndex()));
    }
    OpenAscension(game);
    const Standing before = Standing::Now();
    IBattleProgress::Set(New<FailingHalfway>());
    game.Tap("ascend");
    game.Tap("yes");
    game.WaitUntil([&] { return game.Shows("ok"); });
    // A save right after the failure would make leftovers permanent, so the standing is compared
    // after it and once more after the restart.
    game.Battle().SaveRepositoryWithoutServer();
    EXPECT_EQ(Standing::Now(), before);
    game.Tap("ok");
    game.WaitUntil([] { return !BattleManager::IsExist(); });
    game.Restart();
    EXPECT_EQ(Standing::Now(), before);
    EXPECT_FALSE(game.Battle().IsBossRushMode());
    game.TakeErrors();
  }
}

TEST(Ascension, IsRefusedBeforeTheFirstStep) {
  TestGame game;
  game.Open<AscendPopup>(1, 2);
  // The expected text is built from the configured minimum and so follows a change of it. It
  // stands in the window as a tip and must also show after the refused tap.
  const int32_t needed = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStageMin);
  const std::string missing = Localize::GetWithArgs(E_Localize::NotEnoughStageAscend, 1, needed);
  EXPECT_EQ(game.TextOf("tip"), missing);
  game.Tap("ascend");
  EXPECT_TRUE(game.Shows(missing));
}

TEST(AscensionShop, AResetReturnsUpgradesAndStatusesOnce) {
  TestGame game;
  auto upgrades = [] { return New<UserAscendUpgradeUseCase>(); };
  PlaySession::CurrentUser()->AddAscendPoint(90'000);
  HeroGame::SetHeld(statusPoints, 50'000);
  // A reset costs 1000, and 2500 would pay for two. A double tap that was charged twice would
  // leave 500 instead of the 1500 checked at the end.
  HeroGame::SetGems(2500);
  const int64_t attack = PlaySession::CurrentHero()->DataCharacter()->Atk();
  game.Open<AscendPopup>(1, 1);
  for (auto name : {"offers/offer[0]", "buy", "stats", "x10", "list/row[0]/buy", "close"}) game.Tap(name);
  EXPECT_EQ(upgrades()->GetModel(1)->Level(), 1);
  EXPECT_EQ(upgrades()->GetModelStatus(1)->Level(), 10);
  EXPECT_LT(PlaySession::CurrentUser()->AscendPoint(), 90'000);
  EXPECT_LT(HeroGame::Held(statusPoints), 50'000);
  EXPECT_GT(PlaySession::CurrentHero()->DataCharacter()->Atk(), attack);

  game.DoubleTap("reset");
  game.DoubleTap("yes");
  // Compared before the restart as well, because the hero in the running session must lose the
  // bonus at once.
  EXPECT_EQ(PlaySession::CurrentHero()->DataCharacter()->Atk(), attack);
  game.Restart();
  EXPECT_EQ(upgrades()->GetModel(1)->Level() + upgrades()->GetModelStatus(1)->Level(), 0);
  EXPECT_EQ(PlaySession::CurrentUser()->AscendPoint(), 90'000);
  EXPECT_EQ(HeroGame::Held(statusPoints), 50'000);
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), 1500);
}

TEST(AscensionShop, AResetThatWouldGiveNothingBackCanNotBeBought) {
  TestGame game;
  HeroGame::SetHeld(statusPoints, 50'000);
  HeroGame::SetGems(2000);
  game.Open<AscendPopup>(1, 1);
  // Nothing has been bought yet, so there is nothing to return and the question must not come up.
  game.Tap("reset");
  EXPECT_FALSE(game.Shows("yes"));

  // Row 3 is used because it sells without any upgrade, which rows 0 to 2 do not.
  for (auto name : {"stats", "list/row[3]/buy", "close", "reset", "yes"}) game.Tap(name);
  game.Wait(4);  // what came back shows, and goes by itself
  game.Tap("reset");
  EXPECT_FALSE(game.Shows("yes"));
  // The one reset that went through took 1000 of the 2000 gems, and the two refused ones took
  // none.
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), 1000);
  EXPECT_EQ(HeroGame::Held(statusPoints), 50'000);
}

TEST(AscensionShop, AResetWaitsUntilThePurseHasRoomForItsPoints) {
  TestGame game;
  auto user = PlaySession::CurrentUser();
  HeroGame::SetGems(1000);
  user->AddAscendPoint(1000);
  game.Open<AscendPopup>(1, 1);
  for (auto name : {"offers/offer[0]", "buy"}) game.Tap(name);
  const int32_t spent = 1000 - user->AscendPoint(), most = GlobalConfigMaster::GetInt(E_GlobalConfig::MaxAscendPoint);
  ASSERT_GT(spent, 0);
  // Fills the purse, so the points to be returned no longer fit. The reset is refused with a
  // message before it asks.
  user->AddAscendPoint(most);
  game.Tap("reset");
  EXPECT_FALSE(game.Shows("yes"));
  game.Tap("ok");
  // Makes just the room that is needed: taking away what was spent and getting it back ends at the
  // limit itself, which is still allowed.
  user->RemoveAscendPoint(spent);
  for (auto name : {"reset", "yes"}) game.Tap(name);
  EXPECT_EQ(user->AscendPoint(), most);
  game.Wait(0.5);
  EXPECT_TRUE(game.Shows("prize")) << "there are no status points beside it";
  EXPECT_EQ(user->Gem(), 0);
}

TEST(AscensionShop, TheStatsAreMarkedForAsLongAsThePointsBuyOne) {
  TestGame game;
  // Opens a fresh window for each answer, so the mark is worked out from the points set just
  // before. Waiting for the window to close keeps it from overlapping with the next one.
  auto isMarked = [&](int64_t points) {
    HeroGame::SetHeld(statusPoints, points);
    auto window = game.Open<AscendPopup>(1, 1);
    const bool isMarked = game.Shows("statsNew");
    game.Tap("close");
    game.Await(window.Answer);
    return isMarked;
  };
  EXPECT_FALSE(isMarked(100'000)) << "there is no upgrade yet that one could strengthen";
  const auto upgrades = New<UserAscendUpgradeUseCase>();
  const auto attack = upgrades->GetModel(1);
  attack->Upgrade(1);
  upgrades->Update(attack);
  // The stats are raised together, since one left at a lower level might be cheaper and set the
  // mark earlier. Each price is tried at its edge: with one point less there is no mark, with the
  // exact price there is.
  for (int32_t level : {0, 10}) {
    for (auto& status : upgrades->GetAllStatus()) {
      status->Upgrade(level, 0);
      upgrades->Update(status);
    }
    const int32_t price = upgrades->GetModelStatus(1)->Data()->GetPrice(level + 1);
    EXPECT_FALSE(isMarked(price - 1)) << level;
    EXPECT_TRUE(isMarked(price)) << level;
  }
}

TEST(AscensionShop, SellsNoStatThatChangesNothingYet) {
  TestGame game;
  const auto hero = PlaySession::CurrentHero()->DataCharacter();
  // A purchase counts as having an effect if at least one of these five values differs afterwards.
  const auto strength = [&] {
    return std::tuple(hero->Atk(), hero->AtkSkill(), hero->Hp(), hero->Coin(), hero->Exp());
  };
  const auto upgrades = New<UserAscendUpgradeUseCase>();
  HeroGame::SetHeld(statusPoints, 1'000'000);
  // In the first round there are no upgrades, so rows 0 to 2 have nothing to strengthen and are
  // refused, while the rows from 3 on work by themselves. In the second, upgrades 1 to 3 are
  // raised by 10 and each row sells.
  for (bool hasUpgrades : {false, true}) {
    for (int32_t id = 1; hasUpgrades && id <= 3; ++id) {
      const auto upgrade = upgrades->GetModel(id);
      upgrade->Upgrade(10);
      upgrades->Update(upgrade);
    }
    // The upgrades were changed through the use case, past the session's hero, who has to be
    // handed them for the purchases to show in the strength.
    PlaySession::CurrentHero()->UpdateAscendUpgrade(upgrades->GetAll(), upgrades->GetAllStatus());
    auto window = game.Open<AscendStatusUpPopup>();
    game.Tap("x10");
    for (int32_t row = 0; row < upgrades->GetAllStatus().Count(); ++row) {
      const auto before = strength();
      const int64_t points = HeroGame::Held(statusPoints);
      game.Tap(Format("list/row[{0}]/buy", row));
      // Points must go exactly when something has changed: no payment for nothing, and no change
      // for free.
      EXPECT_EQ(strength() != before, HeroGame::Held(statusPoints) < points) << row;
      EXPECT_EQ(strength() != before, hasUpgrades || row >= 3) << row;
      if (strength() == before) game.Tap("ok");  // which has told why
    }
    game.Tap("close");
    game.Await(window.Answer);
  }
}

TEST(AscensionShop, LevelsBoughtAtOnceAreOneUpgradeForMissions) {
  HeroGame game;
  game.User()->AddAscendPoint(300);
  std::vector<int32_t> told;
  const Subscription upgrades =
      game.Battle().OnUpgradeAscend().Subscribe([&](int32_t level) { told.push_back(level); });
  game.Open<AscendPopup>(1, 1);
  // The tap on the slider chooses more than one level for a single purchase. Listeners should then
  // get one message with the level reached, not one for each level passed.
  for (auto name : {"offers/offer[0]", "slider", "buy"}) game.Tap(name);
  const int32_t level = New<UserAscendUpgradeUseCase>()->GetModel(1)->Level();
  EXPECT_GT(level, 1);
  EXPECT_EQ(told, std::vector{level});
}

TEST(AscensionShop, TheExchangeTellsItsPriceToWhoCantPayIt) {
  TestGame game;
  // The player has been given no points, yet the price of one block is told: 10 pieces at 200 each
  // make 2,000.
  game.Open<ExchangePopup>(statusPoints, 3, 200, 10);
  EXPECT_TRUE(game.TextOf("rate").starts_with("10 Hero Points cost 2,000 Ascension Points."));
}

TEST(AscensionShop, TheExchangeTradesWholeBlocksOnce) {
  TestGame game;
  PlaySession::CurrentUser()->AddAscendPoint(220);
  // At 5 points a piece and 10 pieces to a block, a block costs 50, so 220 points reach for four.
  // Half of that is two blocks: 100 points go, 120 stay and 20 pieces arrive. A second trade from
  // the double tap would leave just 20 points.
  game.Open<ExchangePopup>(statusPoints, 3, 5, 10);
  EXPECT_FALSE(game.Find("trade")->Get<Button>()->IsInteractable()) << "for nothing";
  game.Tap("blocks");  // half of four
  game.DoubleTap("trade");
  EXPECT_EQ(PlaySession::CurrentUser()->AscendPoint(), 120);
  EXPECT_EQ(HeroGame::Held(statusPoints), 20);
}

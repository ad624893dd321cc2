/*
 * Plays the controls around the battle: side buttons and chests, automatic battle, skill buttons,
 * the hero's gauge, notices, bonus icons, the pause and quest cards. Tests of a single view put
 * its prefab on a canvas of their own, while the others start the main screen and, where needed, a
 * certain stage. They change the player's data, the configuration or the battle directly, tap
 * nodes by name and check both what is shown and what the game's state became. Positions are
 * compared as rectangles on the screen, since many controls must not cover each other.
 */
#include "app/flow/NextBattle.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missions/EventPassHandler.h"
#include "battle/missions/EventPassManager.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/GoDamageText.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "battle/view/overlay/ScreenArea.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/Canvas.h"
#include "framework/network/ConnectingCounter.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "tools/driver/Screen.h"
#include "ui/ascension/AscendPopup.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/MainScreen.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ActiveSkillButtonManager.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/hud/BattleSupporterView.h"
#include "ui/main/hud/CharacterTimeEffectView.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/side/EventSelection.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/main/side/SideSubMenuBox.h"
#include "ui/main/stage/AutoBossBattleButton.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/WorldDifficultySelectPopup.h"
#include "ui/reward/EarnedRewards.h"
#include "ui/shop/passes/EventPassPanel.h"

namespace {

// The ids run from kind * 1000 + 1, so kind 1 with 120 chests has 1001 to 1120. They stay unique
// over several kinds as long as a kind has no more than 1000 chests.
SideNotificationView::Treasures ChestsOfKind(int32_t kind, int32_t count, int32_t itemType) {
  SideNotificationView::Treasures chests;
  for (int32_t i = 1; i <= count; ++i) {
    auto chest = New<UserTreasureEntity>();
    chest->Uid = kind * 1000 + i;
    chest->TreasureId = kind;
    chest->ItemType = itemType;
    chests.Add(chest);
  }
  return chests;
}

}  // namespace

TEST(SideNotices, HandEachChestOverOnceAndNoMoreEquipmentThanTheBagTakes) {
  TestGame game;
  SetConfig("TreasureRenewal", 1);
  auto canvas = Node::Create("canvas");
  canvas->Add<Canvas>();
  int32_t owned = App::Repository()->Equip()->Count();

  struct Case {
    int32_t Room, ItemType, Handed;
  };
  // With room for 99 pieces one tap hands over 50 chests. A bag exactly at its limit still takes
  // one, and one above the limit takes none. Chests of item type 1 don't depend on the bag, so all
  // 120 go at once.
  for (auto [room, itemType, handed] : {Case{99, 0, 50}, {0, 0, 1}, {-1, 0, 0}, {-1, 1, 120}}) {
    SetConfig("MaxEquipInventory", owned + room);
    auto view = Prefab::Load("Prefab/UI/Main/Waiting")->CopyTo(*canvas)->Get<SideNotificationView>();
    int32_t count = 0;
    view->OnClickTreasure().Subscribe(view.get(), [&](auto batch) { count += batch.Count(); });
    game.Await(view->InitializeAsync(ChestsOfKind(1, 120, itemType)));
    // The same chests are handed in again. Their ids are known by now, so the count must stay 120
    // and not become 240.
    game.Await(view->InitializeAsync(ChestsOfKind(1, 120, itemType)));

    EXPECT_EQ(game.TextOf("chest/sign"), "Wooden");
    game.Tap("chest");
    EXPECT_EQ(count, handed);
    if (handed == 0) game.Tap("ok");
    // The button disappears with its last chest, so a missing one is read as 0.
    EXPECT_EQ(game.Shows("chest") ? game.TextOf("chest/count") : "0", std::to_string(120 - handed));
    // The next round makes a view of its own, and its button must be the only one named "chest".
    view->GetNode().Destroy();
  }
}

TEST(SideNotices, AChestThatCantBeOpenedStays) {
  TestGame game;
  auto canvas = Node::Create("canvas");
  canvas->Add<Canvas>();
  auto view = Prefab::Load("Prefab/UI/Main/Waiting")->CopyTo(*canvas)->Get<SideNotificationView>();
  view->OnClickTreasure().Subscribe(view.get(), [](auto batch) { return EarnedRewards::RewardTreasure(batch); });
  auto chests = ChestsOfKind(999'999, 2, int32_t(E_ItemType::Equip));
  for (auto& chest : chests) {
    chest->ItemId = 999'999;  // of tables to come
    New<UserTreasureUseCase>()->Add(chest);
  }
  game.Await(view->InitializeAsync(chests));
  // Nothing can be made of these chests, so a tap must neither use them up nor hide them. The
  // second tap shows that the button still works after the first has failed.
  for (int32_t tap = 0; tap < 2; ++tap) {
    game.Tap("chest");
    game.Wait(1);
    ASSERT_TRUE(game.Shows("chest"));
    EXPECT_EQ(game.TextOf("chest/count"), "2");
  }
}

TEST(SideNotices, AbilitiesStayUnderTheFingerWhileChestsComeAndGo) {
  TestGame game;
  auto canvas = Node::Create("canvas");
  canvas->Add<Canvas>();
  auto view = Prefab::Load("Prefab/UI/Main/Waiting")->CopyTo(*canvas)->Get<SideNotificationView>();
  view->Get<Box>()->SetPivot({1, 0});  // it stands in the screen's lower right corner
  view->SetRandomAbilityButton(2);
  auto place = [&] {
    game.Wait(0.1);
    return game.Sight().PixelsOf("pick")->Min;
  };
  // The place of the ability button without any chest, as the measure for all that follows. Five
  // kinds are added one after the other, and one is then tapped away; the button may not move in
  // either direction.
  const Vec2 alone = place();
  for (int32_t kind = 1; kind <= 5; ++kind) {
    game.Await(view->InitializeAsync(ChestsOfKind(kind, 1, 1)));
    EXPECT_EQ(place(), alone) << kind;
  }
  game.Tap("chest");
  EXPECT_EQ(place(), alone);
}

TEST(SideButtons, ABadgeInTheSubMenuMarksItsButtonUntilItIsUsed) {
  MainScreen game;
  int32_t presses = 0;
  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::LOGIN_BONUS);  // the first day would bring badges of its own
  // Clears all badges first, so that the mark on "more" can come from "rest" alone.
  for (auto& button : game.Ui().GetNode().GetAllBelow<SideButton>(true)) button->SetNew(false);
  // A button that isn't offered can't be reached in the sub menu, so its badge must not mark the
  // button that opens the menu.
  game.Ui().Side("rest").SetOffered(false);
  game.Ui().Side("rest").SetNew(true);
  game.Wait(1.1);
  EXPECT_FALSE(game.Ui().Side("more").IsNew());

  game.Ui().Side("rest").Wire([&] { ++presses; }).SetOffered(true);
  game.Wait(1.1);
  EXPECT_TRUE(game.Ui().Side("more").IsNew());

  game.Tap("more/label");  // a name is part of its button
  game.Wait(0.3);
  game.Tap("rest/button");
  game.Wait(1.1);
  EXPECT_EQ(presses, 1);
  // Using the button closes the sub menu and takes the mark from "more" as well.
  EXPECT_FALSE(game.Ui().SideSubMenuBox()->IsShow());
  EXPECT_FALSE(game.Ui().Side("more").IsNew());
}

TEST(MainControls, TheAscensionIsMarkedForAsLongAsItsPointsBuySomething) {
  MainScreen game;
  auto& button = game.Ui().Side("ascend");
  const auto user = PlaySession::CurrentUser();
  // Starts from no points at all, so that no mark is left from the data the game began with.
  user->RemoveAscendPoint(user->AscendPoint());
  EXPECT_FALSE(button.IsNew());
  const auto upgrades = New<UserAscendUpgradeUseCase>();
  const auto attack = upgrades->GetModel(1);
  attack->Upgrade(20);
  upgrades->Update(attack);
  // Twice the price of the next level. Buying it leaves as much again, which is not enough for the
  // level after it, because prices rise. So points remain, yet the mark has to go.
  user->AddAscendPoint(2 * int32_t(attack->Data()->PayInfo()->PayItems().First()->Count()));  // on the same screen
  EXPECT_TRUE(button.IsNew());

  game.Open<AscendPopup>(1, 1);
  for (auto name : {"offers/offer[0]", "buy"}) game.Tap(name);
  EXPECT_GT(user->AscendPoint(), 0);
  EXPECT_FALSE(button.IsNew()) << "the next level is dearer";

  user->AddAscendPoint(1'000'000);
  EXPECT_TRUE(button.IsNew());
  // Brings every upgrade to its top level. The million points are still there, so the mark must
  // depend on something being for sale and not on the points alone.
  for (auto& upgrade : upgrades->GetAll()) {
    upgrade->Upgrade(upgrade->Data()->MaxLevel() - upgrade->Level());
    upgrades->Update(upgrade);
  }
  user->AddAscendPoint(1);
  EXPECT_FALSE(button.IsNew()) << "nothing is left to buy";
}

TEST(SideButtons, GearAndFurtherButtonsAreNotOpenTogether) {
  MainScreen game;
  // Going from gear to the further buttons and back covers both directions: opening either one
  // must close the other.
  for (auto [button, gearIsOpen] : {std::pair{"gear/button", true}, {"more/button", false}, {"gear/button", true}}) {
    game.Tap(button);
    game.Wait(0.5);
    EXPECT_EQ(game.Ui().SideEquipBoxView()->IsShow(), gearIsOpen);
    EXPECT_EQ(game.Ui().SideSubMenuBox()->IsShow(), !gearIsOpen);
  }
}

TEST(SideButtons, TheBackKeyClosesWhatTheyOpenAndNeverAsksForTheTitleMeanwhile) {
  MainScreen game;
  for (const char* button : {"gear/button", "more/button"}) {
    game.Tap(button);
    // Pressed right after the tap, when the box has just begun to open. The key must not reach the
    // screen behind it and raise the question about the title.
    game.Back();
    EXPECT_FALSE(App::Popup()->IsPopup()) << button;
    game.Wait(0.5);
    // Whatever the early press did, after this one neither box may be left open.
    game.Back();
    game.Wait(0.5);
    EXPECT_FALSE(game.Ui().SideEquipBoxView()->IsShow() || game.Ui().SideSubMenuBox()->IsShow());
  }
}

TEST(SideButtons, ThePatrolIsMarkedAsSoonAsItCanBeClaimed) {
  MainScreen game;
  auto user = game.Ui().User();
  // 0 means that no patrol has begun. Initialize() then stamps it with the clock's present time,
  // which the check below expects to the millisecond.
  user->Saved().PatrolTs = 0;
  game.Ui().PatrolButtonView()->Initialize(user, game.Ui().Hero());
  int64_t stamp = user->PatrolTs();
  EXPECT_EQ(stamp, App::Ntp()->UnixTimeMs());

  // The stamp is in milliseconds, so 60'000 make a minute. The claim opens at 30 minutes: 29 bring
  // no mark, and 30 do.
  for (auto [minutes, isMarked] : {std::pair{29, false}, {30, true}}) {
    user->Saved().PatrolTs = stamp - minutes * 60'000;
    game.Ui().PatrolButtonView()->Initialize(user, game.Ui().Hero());
    EXPECT_EQ(game.Ui().Side("patrolButton").IsNew(), isMarked);
  }

  // Leaves 5 s until the 30 minutes are full. The mark has to appear during the wait of 6 s,
  // without another call of Initialize().
  user->Saved().PatrolTs = stamp - 30 * 60'000 + 5'000;
  game.Ui().PatrolButtonView()->Initialize(user, game.Ui().Hero());
  EXPECT_FALSE(game.Ui().Side("patrolButton").IsNew());
  game.Wait(6);
  EXPECT_TRUE(game.Ui().Side("patrolButton").IsNew());
}

TEST(SideButtons, ThePatrolThatBeganWithoutAClockOwesNothingForTheTimeBefore) {
  MainScreen game;
  auto user = game.Ui().User();
  user->Saved().PatrolTs = 0;
  // Points the clock at an address that gives no time and keeps the old one, which has to be put
  // back before the clock is asked again.
  const std::string timeAddress = std::exchange(App::Platform().TimeAddress, "http://127.0.0.1:1/");
  App::Ntp()->GetTimestamp();
  game.Wait(1);
  game.Ui().PatrolButtonView()->Initialize(user, game.Ui().Hero());
  // Without a known time the patrol must stay unstamped. A made-up stamp could later count as time
  // that the player is owed for.
  EXPECT_EQ(user->PatrolTs(), 0);

  App::Platform().TimeAddress = timeAddress;
  game.Await(App::Ntp()->GetTimeAsync());
  // With the clock back, pressing the button starts the patrol. Its stamp must be about now, so
  // that nothing from before is paid.
  game.Ui().PatrolButtonView()->InvokeButton();
  game.Wait(0.5);
  EXPECT_NEAR(double(user->PatrolTs()), double(App::Ntp()->UnixTimeMs()), 5'000);
}

TEST(AutoBattleSwitch, WarnsOfAFillingBagAndRefusesAFullOne) {
  MainScreen game;
  SetConfig("ShowAutoBattleTipPlayTime", 0);
  int32_t count = UserEquipUseCase::GetEquipInventoryCount();

  struct Case {
    int32_t Limit;
    bool Speaks, TurnsOn;
  };
  // A bag filled to half says nothing. One exactly at its limit warns but still lets the battle go
  // on by itself, and one above the limit warns and refuses.
  for (auto [limit, speaks, turnsOn] : {Case{count * 2, false, true}, {count, true, true}, {count - 1, true, false}}) {
    SetConfig("MaxEquipInventory", limit);
    game.Ui().AutoBattleButton()->SetFail();
    game.Tap("autoBattle");
    EXPECT_EQ(game.Shows("ok"), speaks);
    if (speaks) game.Tap("ok");
    EXPECT_EQ(App::FlashMemory()->AutoBattle, turnsOn);
    // Switches it off again, so that every round begins from the same state.
    if (turnsOn) game.Tap("autoBattle");
    EXPECT_FALSE(App::FlashMemory()->AutoBattle);
  }
}

TEST(AutoBattleSwitch, StaysOnWhenTheBattleBehindItsWarningEnds) {
  MainScreen game;
  // The limit equals what the bag holds, the case in which the switch warns and turns on
  // nevertheless.
  SetConfig("MaxEquipInventory", UserEquipUseCase::GetEquipInventoryCount());
  game.Tap("autoBattle");
  ASSERT_TRUE(game.Shows("ok"));
  // The warning is still open when the next battle starts. Losing that window must not count as a
  // refusal.
  GoToNextBattle(game);
  EXPECT_TRUE(App::FlashMemory()->AutoBattle);
}

TEST(AutoBattleSwitch, FightsOnForWhoHasLeftItsWarningUnread) {
  MainScreen game;
  SetConfig("MaxEquipInventory", UserEquipUseCase::GetEquipInventoryCount());
  game.Tap("autoBattle");
  game.Ui().ShowScreenSaver(0);
  // The warning was not confirmed, so the boss's stage can only be reached if the automatic battle
  // goes on behind it. The limit is generous, since the fights before take their time.
  game.WaitUntil(
      [&] {
        return BattleManager::IsExist() && game.Battle().Phase() == BattlePhase::Fighting &&
               game.Battle().DataWorld()->IsBossStage();
      },
      180, "the boss, called without a touch");
  game.Ui().HideScreenSaver();
  while (game.Shows("ok")) game.Tap("ok");
  game.Wait(1);
  EXPECT_TRUE(game.Battle().IsBattleScreenMode());
}

TEST(SkillButtons, CastCountDownAndFollowTheSwitch) {
  MainScreen game(Starts::LateBattle);
  auto& buttons = game.Ui().ActiveSkillView()->Buttons();
  ASSERT_FALSE(buttons.empty());
  int32_t id = buttons.front()->Data()->Id();
  // A tap without a target doesn't cast, so the test goes on tapping until the skill is no longer
  // ready, at most 100 times.
  for (int taps = 0; taps < 100 && game.Hero()->Cootime()->IsSkillReady(id); ++taps) {
    game.Tap("skills/buttons/skill/touch");
    game.Wait(0.2);
  }
  EXPECT_NEAR(std::stof(game.TextOf("skills/buttons/skill/seconds")), game.Hero()->Cootime()->GetRemainTime(id), 0.1);

  // The switch starts off. Each tap has to change three things together: the words on screen, the
  // running battle and the saved option.
  for (bool on : {true, false}) {
    game.Tap("autoSkill");
    EXPECT_TRUE(game.Shows(Localize::Get(on ? "AutoSkillOn" : "AutoSkillOff")));
    EXPECT_EQ(game.Battle().ActiveSkills()->IsAutoSkill(), on);
    EXPECT_EQ(OptionSaveData::Load()->AutoSkill, on);
  }
}

TEST(SkillButtons, SayThatNobodyIsThereOnlyUntilSomebodyComes) {
  MainScreen game;
  const std::string words = Localize::Get(E_Localize::SkillNotFoundEnemy);
  for (int wave = 0; wave < 3; ++wave) {
    game.Wait(3);
    Starts::SkipStory(game);
    // Clears the field, so that the skill finds no target. Three rounds show that the notice comes
    // again after it has gone once.
    game.Battle().EnemyManager()->RemoveForBossClear(true);
    game.Tap("skills/buttons/skill/touch");
    EXPECT_TRUE(game.Shows(words));
    game.WaitUntil([&] { return bool(game.Hero()->LiveTarget()); });
    game.Wait(0.3);  // it fades
    EXPECT_FALSE(game.Shows(words));
  }
}

TEST(HeroLevelBar, TellsOfTheLevelLimitWhileTheHeroIsAtIt) {
  MainScreen game;
  auto hero = PlaySession::CurrentHero();
  // Goes up one level at a time, so the notice is checked below the limit at each of them.
  while (!hero->IsMaxLevel()) {
    EXPECT_FALSE(game.Shows("heroMaxLevel"));
    auto [level, progress, exp, span] = hero->GetLevelInfo();
    // Adds just what is missing: with 30 of 100 gained it would be 70. That reaches the next level
    // without running past the limit.
    hero->AddExp(int32_t(span - exp));
  }
  EXPECT_TRUE(game.Shows("heroMaxLevel"));

  constexpr int32_t heroLevels = 7;
  // This upgrade raises the level limit, so the hero is no longer at it. The single point of
  // experience after it makes the bar look at the hero again.
  hero->DataCharacter()->UpdateAscendUpgrades({New<DataAscendUpgrade>(AscendUpgradeMaster::Get(heroLevels), 1)}, {});
  hero->AddExp(1);
  EXPECT_FALSE(game.Shows("heroMaxLevel"));

  hero->SetExp(hero->Exp() * 50);  // as a late kill may bring that of many levels
  // However much experience there is, the level shown must stop at the hero's limit.
  EXPECT_EQ(game.TextOf("heroLevel"), std::to_string(hero->MaxLevel()));
}

TEST(HeroGauge, ShowsTheDashWhileItRecharges) {
  MainScreen game;
  auto clock = game.Hero()->HpBar()->Get<HeroHpBar>()->DashView();
  EXPECT_FALSE(clock->IsActive());
  game.Hero()->StatusHero()->UseDash();
  game.Wait(0.1);
  EXPECT_TRUE(clock->IsActive());
  // A tenth of a second has passed already, so this full recharge time ends safely after the dash
  // is ready again.
  game.Wait(game.Hero()->StatusHero()->DashCoomTime());
  EXPECT_FALSE(clock->IsActive());
}

TEST(HeroGauge, IsCoveredByNoNumberOfACrowdAroundIt) {
  MainScreen game;
  game.Wait(1);
  const Rect gauge = ScreenArea::Of(game.Hero()->HpBar()->GetNode());
  // All eight numbers start from the same point above the hero, so they have to make way for each
  // other as well as for the gauge.
  for (int32_t hit = 0; hit < 8; ++hit) {
    game.Ui().Overlay()->DamageTextManager()->Spawn(game.Hero()->GetPosition(E_CharacterPosition::Top), 1234, hit % 2,
                                                    false);
  }
  auto numbers = game.Ui().GetNode().GetAllBelow<GoDamageText>();
  EXPECT_GE(numbers.size(), 3u);  // a crowd's further hits add to these
  for (auto& number : numbers) EXPECT_FALSE(ScreenArea::Overlap(number->Area(), gauge)) << number->Area().Min.x;
}

TEST(HeroGauge, CoversNoNameOfWhatLiesAtTheHerosFeet) {
  MainScreen game;
  std::vector<Handle<BattleFieldTextView>> names;
  // Both names start from the hero's own node, where they would lie on the gauge and on each other
  // if nothing moved them.
  for (auto text : {"Skill Scrollx4", "Minstrel's Tokenx1"})
    names.push_back(game.Ui().Overlay()->SpawnFieldTextView(&game.Hero()->GetNode(), text));
  game.Wait(0.3);
  const Rect gauge = ScreenArea::Of(game.Hero()->HpBar()->GetNode());
  for (auto& name : names) EXPECT_GE(name->Area().Min.y, gauge.Max().y);
  EXPECT_FALSE(ScreenArea::Overlap(names[0]->Area(), names[1]->Area()));
}

TEST(FieldNotice, StandsClearOfAllButtons) {
  MainScreen game(Starts::LateBattle);
  // Makes sure that this button is on the screen; otherwise the check below would pass without
  // having looked at it.
  ASSERT_TRUE(game.Shows("harder"));
  game.Ui().SystemText()->ShowTextAsync("Two lines,\nas long ones are.", 3, E_FrameColor::Blue).Forget();
  game.Wait(0.5);
  const Rect notice = ScreenArea::Of(game.Ui().SystemText()->GetNode());
  for (auto& item : game.Sight().Items()) {
    if (!item.Shown->Get<Button>()) continue;
    EXPECT_FALSE(ScreenArea::Overlap(item.Pixels(), notice)) << Screen::PathOf(*item.Shown);
  }
}

TEST(BossFight, ItsWarningStandsBetweenItsGaugeAndTheHero) {
  MainScreen game;
  game.Ui().StageProgress()->InvokeBossButton();
  Starts::WatchNextBattle(game);
  const auto notice = BattleUI::Instance()->SystemTextSub();
  const auto hero = BattleManager::PlayersHero();
  // The hero has to outlive the wait for the boss, whatever the enemies do.
  hero->Status()->SetNoDieMode();
  // Looks every 0.2 s for up to a minute of game time. All enemies but the boss are struck down on
  // the way, which brings the warning sooner.
  for (int32_t look = 0; look < 300 && !notice->IsShow(); ++look) {
    game.Wait(0.2);
    // Goes through a copy, because a blow that kills may take the enemy out of the list while the
    // loop runs.
    for (auto& enemy : BattleManager::Instance()->EnemyManager()->FieldEemies().Copy()) {
      if (!dynamic_cast<GoCharacterEnemy&>(*enemy).IsBoss()) enemy->ForceDamage(enemy->CurrentHp(), {}, false, false);
    }
  }
  ASSERT_TRUE(notice->IsShow());
  game.Wait(0.5);
  const Rect warning = ScreenArea::Of(notice->GetNode());
  const auto gauge = BattleUI::Instance()->Overlay()->GetNode().Find("bosses")->GetBelow<EnemyBossHpBar>();
  ASSERT_TRUE(gauge);
  // The warning has to lie wholly between the two gauges, so its upper and its lower edge are each
  // compared with the nearer one.
  EXPECT_LT(warning.Max().y, ScreenArea::Of(gauge->GetNode()).Min.y);
  EXPECT_GT(warning.Min.y, ScreenArea::Of(hero->HpBar()->GetNode()).Max().y);
}

TEST(ModeScore, FitsOnTheScreenHoweverHighItIs) {
  MainScreen game;
  const auto score = game.Ui().GetNode().Find("undying");
  score->SetActive(true);
  // The largest value of a signed 64-bit number, so no score can be wider in this notation.
  score->Find("number")->Get<Text>()->SetText("9,223,372,036,854,775,807");
  game.Wait(0.1);
  const Rect screen = ScreenArea::Of(*game.Ui().GetNode().Find("controls"));
  for (auto& text : score->Find("score")->GetAllBelow<Text>()) {
    const Rect place = ScreenArea::Of(text->GetNode());
    EXPECT_GT(place.Min.x, screen.Min.x) << text->GetText();
    EXPECT_LT(place.Max().x, screen.Max().x) << text->GetText();
    const auto& lines = text->Lines().Lines();
    // A number that was broken into two lines would also fit the width, so exactly one line is
    // asked for. The next check keeps that line inside its own box.
    EXPECT_EQ(lines.size(), 1u) << text->GetText();
    EXPECT_LE(lines[0].Right - lines[0].Left, place.Size.x + 1) << text->GetText();
  }
}

TEST(BonusIcons, CountStacksOfOneSourceAndGoWithTheLast) {
  MainScreen game(Starts::NewBattle);
  auto& row = *game.Battle().TimeEffectView();
  auto icons = [&] { return game.Ui().TimeEffectView()->GetNode().GetAllBelow<CharacterTimeEffectViewItem>().size(); };
  auto bonus = New<DataHeroSkill>(HeroSkillMaster::GetList().First(), 1, 0);
  row.Add(game.Hero(), bonus);
  // Only a bonus that is linked to a piece of equipment gets an icon, and this one isn't linked
  // yet.
  EXPECT_EQ(icons(), 0u);

  bonus->SetLinkedEquip(game.Ui().Hero()->GetEquip(E_EquipSlot::Weapon)->DataEquip());
  // Nothing is shown that could be taken away. These removals must not be carried over as a debt,
  // or the two that are added next would not make x2.
  for (int i = 0; i < 3; ++i) row.Remove(game.Hero(), bonus);
  row.Add(game.Hero(), bonus);
  row.Add(game.Hero(), bonus);
  EXPECT_EQ(game.TextOf("bonuses/stacks"), "x2");
  game.Tap("bonuses/tray");
  EXPECT_EQ(game.TextOf("bonuses/words/message"), bonus->LinkedEquip()->Name());
  // Two stacks of one source share an icon. Taking one away leaves the icon without its number,
  // and only the last takes the icon too.
  row.Remove(game.Hero(), bonus);
  EXPECT_EQ(icons(), 1u);
  EXPECT_FALSE(game.Shows("bonuses/stacks"));
  row.Remove(game.Hero(), bonus);
  EXPECT_EQ(icons(), 0u);
  EXPECT_FALSE(game.Shows("bonuses/tray")) << "the field takes its touches again";

  auto piece = DataEquip::Create(bonus->LinkedEquip()->Master()->id, 1, 0, 0, 0, 0);
  auto effect = New<DataTimeEffect>(TimeEffectMaster::GetList().First(), 1, piece, 0);
  row.Add(game.Hero(), effect);
  EXPECT_EQ(icons(), 1u);
  piece = nullptr;  // taken off and gone, while its effect runs on
  row.Remove(game.Hero(), effect);
  EXPECT_EQ(icons(), 0u);
}

TEST(BonusIcons, TellTheValueOfAPickedAbilityOnce) {
  MainScreen game(Starts::NewBattle);
  constexpr int32_t confidence = 28300;  // works while the hero's HP are high
  const auto ability = DataCharacterAbility::Create(confidence);
  auto pick = New<UserCharacterRandomAbility>();
  pick->Ability = ability->ToUserEquipSkill();
  PlaySession::CurrentHero()->AddSelectRandomAbility(pick);
  game.Wait(0.5);
  game.Tap("bonuses/tray");
  // Compares the whole text, so a value that was added a second time after the description would
  // fail.
  EXPECT_EQ(game.TextOf("bonuses/words/message"), ability->Name() + ": " + ability->Desc());
}

TEST(PauseView, EndsAsTheLastWishSaysAndGivesUpOnlyAfterAYes) {
  MainScreen game;
  game.Ui().StageProgress()->InvokeBossButton();
  game.WaitUntil([&] { return BattleUI::Instance() && game.Shows("pause"); });
  Starts::WaitForBattle(game);
  Starts::SkipStory(game);
  int32_t stage = game.Battle().DataWorld()->CurrentStage();
  // Switched on so that the end of the test can show that giving up turns it off.
  App::FlashMemory()->SetAutoBattle(true);

  game.Tap("pause");
  // Hides and shows at once without waiting in between. The view must end up shown, although the
  // hiding was still under way.
  game.Ui().Pause()->HideAsync().Forget();
  game.Await(game.Ui().Pause()->ShowAsync());
  game.Tap("giveUp");
  game.Tap("no");
  // A "no" goes back to the pause, so time must still stand still.
  EXPECT_EQ(Time::Scale(), 0);

  game.Tap("giveUp");
  game.Tap("yes");
  // Giving up builds a new battle with its own screen, so the test waits for the button of the
  // idle stage before it reads anything.
  game.WaitUntil([&] { return BattleUI::Instance() && game.Shows("autoBattle"); });
  Starts::WaitForBattle(game);
  EXPECT_TRUE(game.Battle().DataWorld()->IsParkingStage());
  // The player is back on the idle form of the same stage and has not lost any progress. Time must
  // run again as well, or the new battle would stand still.
  EXPECT_EQ(game.Battle().DataWorld()->CurrentStage(), stage);
  EXPECT_FALSE(App::FlashMemory()->AutoBattle);
  EXPECT_EQ(Time::Scale(), 1);
}

TEST(PauseView, NoButtonOfAFightStandsWhereTheIdleStageHadAnother) {
  MainScreen game(Starts::LateBattle);
  // Maps the path of each button on the screen to its rectangle, so that the two states can be
  // compared by name.
  const auto buttons = [&] {
    std::map<std::string, Rect> places;
    for (auto& item : game.Sight().Items()) {
      if (item.Shown->Get<Button>()) places[Screen::PathOf(*item.Shown)] = item.Pixels();
    }
    return places;
  };
  const auto idle = buttons();
  game.Ui().StageProgress()->InvokeBossButton();
  Starts::WatchNextBattle(game);
  ASSERT_TRUE(game.Shows("pause"));
  for (auto& [name, place] : buttons()) {
    // A button that both states have may stay where it was. Only the new ones could catch a tap
    // that was meant for another button.
    if (idle.contains(name)) continue;
    for (auto& [before, placeBefore] : idle)
      EXPECT_FALSE(ScreenArea::Overlap(place, placeBefore)) << name << " over " << before;
  }
}

TEST(DifficultyChoice, OffersOnlyWhatIsOpenAndClosesOnlyWithAnAnswer) {
  TestGame game;
  auto window = game.Open<WorldDifficultySelectPopup>(PlaySession::CurrentUser());
  EXPECT_FALSE(game.Shows("hard"));
  // The back key must have no effect here. If it closed the window, the tap on "normal" would find
  // nothing.
  game.Back();
  game.Tap("normal");
  EXPECT_EQ(game.Await(window.Answer), 0);
}

TEST(PauseView, LeavesABattleThatIsEndingToItsOwnEnd) {
  for (const bool endsBehindTheQuestion : {true, false}) {
    SCOPED_TRACE(endsBehindTheQuestion);
    MainScreen game;
    auto screen = BattleUI::Instance();
    game.Await(screen->Pause()->ShowAsync());
    // In the second case the battle is already ending when the button is tapped, so the question
    // must not even appear.
    if (!endsBehindTheQuestion) game.Battle().Enter(BattlePhase::Ending);
    game.Tap("giveUp");
    EXPECT_EQ(game.Shows("yes"), endsBehindTheQuestion);
    game.Battle().Enter(BattlePhase::Ending);
    // In the first case the question is open when the end begins. Both it and the pause have to go
    // by themselves, while the screen stays.
    game.Wait(3);
    ASSERT_TRUE(screen);
    EXPECT_FALSE(game.Shows("yes"));
    EXPECT_FALSE(screen->Pause()->IsShow());
  }
}

TEST(QuestCard, BlinksForATutorialQuestUntilItIsDoneAndThenWaitsToBeClaimed) {
  TestGame game;
  auto canvas = Node::Create("canvas");
  canvas->Add<Canvas>();
  auto card = Prefab::Load("Prefab/UI/Main/QuestCard")->CopyTo(*canvas);
  // Takes any quest of this sort with a target of 5 from the master list, since the texts below
  // are written for that target.
  auto row = MissionMaster::GetList().Find([](auto& quest) { return quest->Param3 == 1 && quest->TargetValue == 5; });
  auto quest = New<UserMissionModel>(New<UserMissionEntity>(), New<DataMission>(row));
  game.Await(card->Get<QuestMissionView>()->InitializeAsync(quest, nullptr));

  struct Step {
    int32_t Count;
    const char* Progress;
    float Fill;
    bool Hints, IsDone;
  };
  // 3 of 5 fill the bar to 0.6, and 7 are cut to 5/5 and a full bar. The hint is off after the
  // first wait of 3.1 s and on after the second, so another waiting time may need other values.
  // The last step repeats the one before: once the quest is done, the hint must not come back.
  for (auto [count, progress, fill, hints, isDone] : {Step{0, "0/5", 0, false, false},
                                                      {3, "3/5", 0.6f, true, false},
                                                      {7, "5/5", 1, false, true},
                                                      {7, "5/5", 1, false, true}}) {
    quest->Set(count);
    game.Wait(3.1);
    EXPECT_EQ(card->Find("bar")->GetBelow<Text>()->GetText(), progress);
    EXPECT_FLOAT_EQ(card->Find("bar")->Get<Slider>()->Value(), fill);
    EXPECT_EQ(card->Find("hint")->IsActive(), hints);
    EXPECT_EQ(card->Find("done")->IsActive(), isDone);
  }
  quest->Rewarded();
  // Read without any wait: the mark has to go in the same moment in which the reward is taken, so
  // that it can't be claimed again.
  EXPECT_FALSE(card->Find("done")->IsActive());
}

TEST(SupporterButtons, ComeAndGoWithTheirSupporter) {
  MainScreen game(Starts::NewBattle);
  auto& squad = *game.Battle().PlayerManager();
  auto knight = New<DataCharacterSupporter>(SupporterMaster::Get(1), 1);
  auto supporter = game.Await(squad.CreateSupporterAsync(knight, game.Hero()->GetNode().Position()));
  // The tap fails if the supporter's button hasn't come up with it, so no other check for its
  // presence is needed.
  game.Tap("supporters/supporter/face");
  squad.RemoveSuppoter(supporter);
  EXPECT_FALSE(game.Shows("supporters/supporter"));
}

TEST(EventButtons, OfferTheRunningPasses) {
  MainScreen game(Starts::LateBattle);
  // Runs until a pass is chosen, so it can be awaited only after the tap below.
  auto selecting = EventSelection::ShowEventPassSelect();
  game.Settle();
  auto pass = game.Battle().EventPassManager()->GetAll().Find([](auto& running) {
    // Takes a pass that is running and isn't bound to the player's level, because that is what the
    // selection has to offer here.
    return running->IsReady() && running->Model()->Data()->EventPassType() != E_EventPassType::UserLevel;
  });
  game.Tap(pass->Model()->Data()->Name());
  game.Await(selecting);

  EXPECT_TRUE(PanelManager::Instance()->Find<EventPassPanel>()->IsShow());
  // Opening the panel alone must not use up the pass's mark as new.
  EXPECT_TRUE(App::NewFlag()->IsEventNew(pass->Model()->Key()));
  // Every connection that was counted while the panel opened has to be counted off again.
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}

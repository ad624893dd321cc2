/*
 * Plays the main screen as a user would, with taps, slides, waits and skipped hours, and then
 * checks panels, marks, messages and volumes. A test first builds a MainScreen, because helpers
 * such as AddPlainTab reach the running screen through static access and need it to exist. Input
 * goes in by node name through the driver, or as a raw point through Pointer where something
 * covers the target. Much of what is checked lives in state shared through App, PlaySession and
 * PerformanceController, so values to compare are noted before the step that changes them.
 */
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTimeScaleController.h"
#include "domain/TestRows.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/TimeSpan.h"
#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/input/Pointer.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_TipType.h"
#include "master/item/EquipMaster.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/players/SampleGear.h"
#include "tools/testplayer/Hands.h"
#include "ui/Purse.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/main/MainScreen.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/side/ContentsButton.h"

namespace {

// Adds a CanvasGroup as _root and nothing else, so a test that opens this panel judges the menu's
// switching and not a panel's contents.
class PlainTabPanel : public BattlePanelBase {
protected:
  void OnAdded() override { _root = GetNode().Add<CanvasGroup>(); }
};

// Needs a live MainScreen, whose canvas becomes the parent. The node is switched off before the
// panel is added, so nothing shows until the menu runs the opener. The opener outlives this call
// and therefore captures by value. With fails set it throws before ShowAsync is reached, which
// stands for a panel that breaks while opening.
Handle<BattlePanelBase> AddPlainTab(E_CommonMenu menu, bool fails = false) {
  auto node = Node::Create("panel", MainScreen::Ui().Canvas()->GetNode());
  node->SetActive(false);
  node->Add<Box>();
  Handle<BattlePanelBase> panel = node->Add<PlainTabPanel>();
  MainScreen::Ui().Tabs().Add(menu, panel, [=] {
    if (fails) throw std::runtime_error("broken panel");
    return panel->ShowAsync();
  });
  return panel;
}

// Both lookups are dereferenced unchecked, so the tab must exist and have a child called new.
bool IsTabMarked(Driver& game, const std::string& tab) { return game.Find(tab)->Find("new")->IsSelfActive(); }

}  // namespace

TEST(MainMenu, ShowsOnePanelAtATimeAndDropsPressesMeanwhile) {
  MainScreen game;
  auto heroes = AddPlainTab(E_CommonMenu::Character), skills = AddPlainTab(E_CommonMenu::Skill);

  // No time passes between the two presses, so the second arrives while the first panel is still
  // opening. It has to be dropped, not queued: after a second the menu still stands on Character
  // and the battle is still covered.
  game.Ui().CommonMenu()->InvokeButton(E_CommonMenu::Character);
  game.Ui().CommonMenu()->InvokeButton(E_CommonMenu::Battle);
  game.Wait(1);
  EXPECT_TRUE(heroes->IsShow());
  EXPECT_EQ(game.Ui().CommonMenu()->CurrentMenu(), E_CommonMenu::Character);
  EXPECT_FALSE(game.Battle().IsBattleScreenMode());
  EXPECT_TRUE(game.Battle().UI()->IsCovered());

  game.Tap("skillTab");
  game.Wait(1);
  EXPECT_TRUE(skills->IsShow());
  EXPECT_FALSE(heroes->IsShow());

  // No panel was added for Battle: this tab closes the open one and brings the field back.
  game.Tap("battleTab");
  game.Wait(1);
  EXPECT_FALSE(game.Ui().IsPanelShow());
  EXPECT_TRUE(game.Ui().IngameRoot()->IsActive());
}

TEST(MainMenu, AWindowIsCalledAsTheButtonThatLeadsToIt) {
  MainScreen game(Starts::LateBattle);
  for (auto shownLater : {"offers", "laterOffers"}) game.Ui().GetNode().Find(shownLater)->SetActive(true);
  // Each entry is a chain of taps that starts from the bare main screen. Only the last button's
  // label is compared with the title: for more/button followed by gifts/button, the label read
  // from the first is overwritten by that of the second.
  const std::vector<std::vector<std::string>> ways{{"missions/button"},
                                                   {"patrolButton/button"},
                                                   {"lab/button"},
                                                   {"ascend/button"},
                                                   {"raid/button"},
                                                   {"buffs/button"},
                                                   {"growth/button"},
                                                   {"monthly/button"},
                                                   {"events/button"},
                                                   {"more/button", "gifts/button"},
                                                   {"more/button", "settings/button"},
                                                   {"more/button", "items/button"},
                                                   {"more/button", "abilities/button"},
                                                   {"more/button", "damage/button"},
                                                   {"more/button", "ranking/button"},
                                                   {"ascend/button", "summary"},
                                                   {"heroTab", "training"},
                                                   {"heroTab", "content/abilities"},
                                                   {"heroTab", "content/abilities", "picks"},
                                                   {"fusionTab"},
                                                   {"skillTab"},
                                                   {"leagueTab"}};
  // The 22 ways are walked in each of the four languages, 88 comparisons in all, so a title and a
  // label that differ in a single translation are found too.
  for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
    Localize::SetLanguage(language);
    for (auto& way : ways) {
      std::string label;
      for (auto& button : way) {
        // Read before the tap, while the button is still in view.
        label = game.TextOf(button);
        game.Tap(button);
        game.Wait(0.5);
        Starts::SkipStory(game);
      }
      const std::string title = game.TextOf("title");
      // A prefix is enough, so a title may carry more text after the button's words.
      EXPECT_TRUE(title.starts_with(label)) << way.back() << ": " << label << " leads to " << title;
      const auto isOpen = [&] { return App::Popup()->IsPopup() || game.Ui().IsPanelShow(); };
      // Closes windows and panels alike until the main screen is bare, as the next way expects.
      // The limit of four keeps something that won't close from looping forever; the longest way
      // has three taps.
      for (int32_t back = 0; back < 4 && isOpen(); ++back) game.Back();
      game.Wait(0.3);
      Starts::SkipStory(game);
    }
  }
}

TEST(MainMenu, ATapBesideAWindowThatThePlayerHasOpenedTurnsNoPage) {
  // Only the first entry spells out its vector type. The element type is deduced from it, and the
  // bare braces after it are converted.
  for (auto& way :
       {std::vector{"more", "settings"}, {"dungeon"}, {"skillTab", "skill[0]"}, {"shopTab", "gearCard[0]"}}) {
    SCOPED_TRACE(way.back());
    MainScreen game(Starts::LateBattle);
    for (int32_t tickets : {1001, 1002}) Purse::SetHeld(tickets, 0);  // or the chest opens unasked
    // Found while nothing covers the tab. Later the point is tapped directly, and a tap that went
    // through the window would land on heroTab and turn the page.
    const Vec2 beside = *game.Sight().TryReach(*game.Find("heroTab"));
    for (auto& button : way) {
      game.Tap(button);
      game.Wait(1);
      Starts::SkipStory(game);
    }
    // Noted after the way is walked, since skillTab and shopTab turn the page themselves.
    const E_CommonMenu page = game.Ui().CommonMenu()->CurrentMenu();
    // Must stop the test here: with no window open, the tap below would rightly turn the page and
    // the later checks would mean nothing.
    ASSERT_TRUE(App::Popup()->IsPopup());
    Pointer::Tap(beside);
    game.Wait(1);
    EXPECT_FALSE(App::Popup()->IsPopup());
    EXPECT_EQ(game.Ui().CommonMenu()->CurrentMenu(), page);
  }
}

TEST(MainMenu, StaysUsableAfterAPanelHasFailed) {
  MainScreen game;
  AddPlainTab(E_CommonMenu::Character, true);
  auto skills = AddPlainTab(E_CommonMenu::Skill);
  // The opener throws, and exactly one error has to be reported for it.
  game.Tap("heroTab");
  EXPECT_EQ(game.TakeErrors().size(), 1u);

  // Presses are dropped while a panel opens, so this tap gets through only if the failed opening
  // has been ended as well.
  game.Tap("skillTab");
  game.Wait(1);
  EXPECT_TRUE(skills->IsShow());
}

TEST(MainMenu, ALockedTabSaysWhatItWaitsForAndADisabledMenuStaysDeaf) {
  MainScreen game(Starts::NewBattle);
  auto shop = AddPlainTab(E_CommonMenu::Shop), heroes = AddPlainTab(E_CommonMenu::Character);
  game.Tap("shopTab/lock");
  // The expected text comes from the same control that holds the lock, so rewording the message
  // doesn't break the test.
  EXPECT_TRUE(game.Shows(game.Battle().Contents()->GetContentsControl(E_Contents::Shop)->Message()));
  game.Tap("ok");
  game.Ui().CommonMenu()->SetNewMark(E_CommonMenu::Shop, true);
  EXPECT_FALSE(game.Find("shopTab")->Find("new")->IsActive());  // there's no way to what is new yet

  game.Ui().CommonMenu()->DisableCommonMenu();
  // Enabling the buttons afterwards must not undo DisableCommonMenu, so the order of these two
  // calls is the point of the check.
  game.Ui().CommonMenu()->SetButtonEnable(true);
  game.Ui().CommonMenu()->InvokeButton(E_CommonMenu::Character);
  game.Wait(1);
  EXPECT_FALSE(shop->IsShow() || heroes->IsShow());
}

TEST(MainMenu, ATouchOpensATabWhoseHourHasComeDuringTheStage) {
  MainScreen game(Starts::LateBattle);
  // The time is in milliseconds: 3'600'000 is one hour from now, so the league is still shut at
  // the first tap and open after the two hours skipped below.
  App::Firebase()->Remote()->GetCurrentSever()->LeagueOpen = App::Ntp()->UnixTimeMs() + 3'600'000;
  // Makes the button take in the opening time that was just changed.
  game.Find("leagueTab")->GetBelow<ContentsButton>()->Check();
  game.Tap("leagueTab/lock");
  EXPECT_TRUE(game.Shows(game.Battle().Contents()->GetContentsControl(E_Contents::League)->Message()));
  game.Tap("ok");
  game.Skip(TimeSpan::FromHours(2));
  // Check isn't called again after the skip. The tap on the lock has to notice by itself that the
  // hour has come, and open the tab in place of the message.
  game.Tap("leagueTab/lock");
  game.Wait(1);
  EXPECT_TRUE(game.Ui().Tabs().IsShow(E_CommonMenu::League));
}

TEST(MainMenu, SaysThatATabIsClosedForMaintenanceToWhoHasOpenedIt) {
  MainScreen game(Starts::LateBattle);
  // Other tests here open the league from this same start, so the lock set here is what closes it.
  game.Battle().Contents()->GetContentsControl(E_Contents::League)->SetIsLockByAdmin(true);
  game.Find("leagueTab")->GetBelow<ContentsButton>()->Check();
  game.Tap("leagueTab/lock");
  EXPECT_TRUE(game.Shows("This feature is closed for maintenance. Please try again later."));
  game.Tap("ok");
}

TEST(MainMenu, MarksFusionForMoreSparePiecesThanOneTakes) {
  MainScreen game(Starts::NewBattle);
  game.Ui().CommonMenu()->ShowTab(E_CommonMenu::Fusion);
  auto tab = game.Find("fusionTab")->Get<CommonMenuButtonViewItem>();
  auto row = EquipMaster::GetList().Find([](auto& piece) { return piece->Grade == 2; });

  // Pieces pile up over the rounds. Four unlocked ones give no mark, a fifth that is locked
  // doesn't count, and the sixth makes five unlocked ones, which is the first number to be marked.
  for (auto [locked, isMarked] : {std::pair{0, false}, {0, false}, {0, false}, {0, false}, {1, false}, {0, true}}) {
    auto piece = New<UserEquipEntity>();
    piece->EquipId = row->id;
    piece->Level = 1;
    piece->IsLock = locked;
    App::Repository()->Equip()->Add(piece);
    EXPECT_TRUE(IsTabMarked(game, "fusionTab"));  // for the new piece

    // Adding a piece marks the tab by itself. Without clearing that, the check below couldn't tell
    // whether CheckFusionNew had set the mark.
    tab->SetNewMark(false);
    tab->CheckFusionNew(*game.Ui().Hero(), 2);
    EXPECT_EQ(IsTabMarked(game, "fusionTab"), isMarked);
  }
}

TEST(MainMenu, MarksTheShopWhenItsOffersTurnOnTheIdleStage) {
  // Every round starts a new screen and shifts the shop visit by a fraction of a second, so the
  // result can't hang on one lucky order of the two clocks.
  for (double moment : {0.1, 0.4, 0.7, 1.0}) {
    SCOPED_TRACE(moment);
    MainScreen game;
    for (int32_t tickets : {1001, 1002}) Purse::SetHeld(tickets, 0);  // they mark it, too
    game.Wait(moment);  // the shop and the menu look at the clock at times of their own
    // A visit to the shop clears its mark, which gives the skip of four hours a known start.
    game.Tap("shopTab");
    game.Wait(1);
    game.Tap("battleTab");
    game.Wait(2);
    EXPECT_FALSE(IsTabMarked(game, "shopTab"));
    // Kept from before the skip, to prove that the offers really changed and the mark has a cause.
    const auto offers = PlaySession::CurrentUser()->PickTimeSaleItems().Items();
    game.Skip(TimeSpan::FromHours(4));
    game.Wait(2);
    EXPECT_NE(PlaySession::CurrentUser()->PickTimeSaleItems().Items(), offers) << "also while nobody looks";
    EXPECT_TRUE(IsTabMarked(game, "shopTab"));
    // The mark has to survive a restart, because the new offers haven't been looked at yet.
    game.Restart();
    Starts::SkipStory(game);
    game.Wait(2);
    EXPECT_TRUE(IsTabMarked(game, "shopTab")) << "until somebody does";
    game.Tap("shopTab");
    game.Wait(1);
    game.Tap("battleTab");
    game.Wait(2);
    EXPECT_FALSE(IsTabMarked(game, "shopTab"));
  }
}

TEST(MainMenu, MarksTheHeroUntilAllNewGearHasBeenLookedAt) {
  MainScreen game;
  SampleGear::Give(17101, 1);
  EXPECT_TRUE(IsTabMarked(game, "heroTab"));
  game.Tap("heroTab");
  game.Wait(0.5);
  // Looking at the weapons alone leaves the mark on the tab; it goes once the runes have been
  // opened too.
  game.Tap("weapon");
  game.Back();
  EXPECT_TRUE(IsTabMarked(game, "heroTab"));
  game.Tap("runes");
  game.Back();
  EXPECT_FALSE(IsTabMarked(game, "heroTab"));
}

TEST(MainScreenCovers, ASaverThatIsSlidTooSoonCanBeSlidAgain) {
  MainScreen game;
  game.Ui().ShowScreenSaver(0.5f);
  // The same slide is made twice: the first comes within the 0.5 given above and must leave the
  // saver up, the second must end it. A slide made too early therefore can't leave the handle
  // stuck.
  for (bool isStillThere : {true, false}) {
    Hands(game).Slide("slide");
    EXPECT_EQ(App::ScreenSaver()->IsShow(), isStillThere);
  }
}

TEST(MainScreenCovers, WhoHasSlidTheSaverAwayIsHeardAtOnce) {
  MainScreen game;
  // Taken before the saver covers the button, for the raw tap at the end.
  const Vec2 missions = *game.Sight().TryReach(*game.Find("missions/button"));
  game.Ui().ShowScreenSaver(0);
  game.Wait(2);
  const Rect slide = *game.Sight().PixelsOf("slide");
  // Shares of the slide's size become pixels: on one 200 wide, 0.05 presses 10 from its left edge
  // and 0.99 ends at 198, both at half its height.
  Pointer::Down(0, slide.Min + slide.Size * Vec2(0.05f, 0.5f));
  for (const float share : {0.3f, 0.7f, 0.99f}) {
    game.Wait(0.1);
    Pointer::Move(0, slide.Min + slide.Size * Vec2(share, 0.5f));
  }
  Pointer::Up(0, slide.Min + slide.Size * Vec2(0.99f, 0.5f));
  // This short wait is the point: a saver that went on catching touches after its slide would
  // swallow the next tap.
  game.Wait(0.3);
  Pointer::Tap(missions);
  game.Wait(0.5);
  EXPECT_TRUE(App::Popup()->IsPopup());
}

TEST(MainScreenCovers, TheSaverOutlastsTheTouchThatCalledItAndGivesEverythingBack) {
  MainScreen game;
  PerformanceType before = PerformanceController::CurrentType();
  float music = App::Sound()->GetBgmVolume();
  game.Ui().ShowScreenSaver(0.5f);
  // Comes at once, within the 0.5, and so must be ignored. The checks below find the saver still
  // up, with the battle covered, the performance type switched and the music lowered.
  game.Ui().HideScreenSaver();
  EXPECT_TRUE(App::ScreenSaver()->IsShow());
  EXPECT_FALSE(game.Battle().IsBattleScreenMode());
  EXPECT_EQ(PerformanceController::CurrentType(), PerformanceType::ScreenSaver);
  EXPECT_LT(App::Sound()->GetBgmVolume(), music);

  // Just longer than the 0.5, so the same call now works and everything noted at the start has to
  // be back.
  game.Wait(0.6);
  game.Ui().HideScreenSaver();
  EXPECT_TRUE(game.Shows("autoBattle"));
  EXPECT_TRUE(game.Battle().IsBattleScreenMode());
  EXPECT_EQ(PerformanceController::CurrentType(), before);
  EXPECT_EQ(App::Sound()->GetBgmVolume(), music);
}

TEST(MainScreenCovers, TheSaverMakesNothingLouder) {
  MainScreen game;
  // The assignment passes its value on, so the saved option and the live volume agree. At 0.03 the
  // music is already so quiet that a saver setting a fixed level could raise it.
  App::Sound()->SetBgmVolume(OptionSaveData::Instance()->MusicVolume = 0.03f);
  App::Sound()->SetSeVolume(OptionSaveData::Instance()->SeVolume = 0);
  game.Ui().ShowScreenSaver(0);
  EXPECT_NEAR(App::Sound()->GetBgmVolume(), 0.03f, 0.001f);
  EXPECT_EQ(App::Sound()->GetSeVolume(), 0);
}

TEST(MainScreenCovers, ALoopOfTheFieldIsDimForAsLongAsAMenuCoversIt) {
  MainScreen game;
  SoundExtension::PlayBattleSeLoop("se_whirlwind");
  // Takes the first source to be the loop just started. It is a reference, so later volume changes
  // show through it.
  const auto& loop = App::Sound()->GetSeAudioSources()[0];
  const float volume = loop->Volume();
  EXPECT_TRUE(loop->IsPlaying());
  game.Battle().SetBattleScreenMode(false);
  // Dim means under half: a loop at 0.8 has to fall below 0.4, and come back to exactly 0.8 once
  // uncovered.
  EXPECT_LT(loop->Volume(), volume / 2);
  game.Battle().SetBattleScreenMode(true);
  EXPECT_EQ(loop->Volume(), volume);
}

TEST(MainScreenCovers, ALoopOfTheFieldIsSilentForAsLongAsTheFightStandsStill) {
  MainScreen game;
  SoundExtension::PlayBattleSeLoop("se_whirlwind");
  const auto& loop = App::Sound()->GetSeAudioSources()[0];
  const float volume = loop->Volume(), chosen = App::Sound()->GetSeVolume();
  game.Battle().TimeScale()->SetGlobalTimeScale("Pause", 0);
  EXPECT_EQ(loop->Volume(), 0);
  // Setting the volume again, even to the same value, recalculates what sources play at and must
  // keep the pause in account.
  App::Sound()->SetSeVolume(chosen);  // by the slider behind the pause's cogwheel
  EXPECT_EQ(loop->Volume(), 0);
  // Covering and uncovering the field restores the volume in the test above, but here the pause
  // has to win.
  game.Battle().SetBattleScreenMode(false);
  game.Battle().SetBattleScreenMode(true);
  EXPECT_EQ(loop->Volume(), 0);
  // Uses the key the pause was set under; only now may the loop be heard again.
  game.Battle().TimeScale()->RestoreGlobalTimeScale("Pause");
  EXPECT_EQ(loop->Volume(), volume);
}

TEST(MainScreenCovers, AFadeThatIsTakenOverEndsAndLeavesTheCoverToTheOther) {
  MainScreen game;
  // Not awaited, so the FadeOut on the next line takes over while the screen is still darkening.
  // Awaiting it afterwards would hang if a fade that was taken over never finished.
  auto darkening = game.Ui().FadeIn(false, E_TipType::Common);
  auto clearing = game.Ui().FadeOut();
  game.Await(darkening);
  // Takes over in turn from the clearing. That one must end as well, but without lifting the
  // cover, so the tip is still shown.
  game.Await(game.Ui().FadeIn(true, E_TipType::Common));
  game.Await(clearing);
  EXPECT_TRUE(game.Shows("tipText"));

  game.Await(game.Ui().FadeOut());
  EXPECT_FALSE(game.Shows("tipText"));
}

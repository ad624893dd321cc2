/*
 * Checks when a story is told over the main screen and what holds it back: an open window, an open
 * tab or auto battle. The stories are started through PanelManager, by entering a content or by
 * what falls due in play, and PanelManager says whether one is showing. The user's StoryStamp
 * records what has been told. Several tests first clear the stories of their start with SkipStory,
 * so that the one they see later is the one they are about.
 */
#include <gtest/gtest.h>

#include "TestGame.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "domain/TestRows.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/input/BackKey.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/AppEnums.h"
#include "master/item/RewardMaster.h"
#include "master/mission/MissionMaster.h"
#include "master/text/CharacterTextMaster.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/side/PatrolButtonView.h"
#include "ui/mission/MissionGuide.h"

namespace {
/// Which holds the stories of new contents back.
void StartInAutoBattle(Driver& driver) {
  Starts::FirstWorldGame(driver);
  // Set before the battle is waited for, so that auto battle is already on when a test takes over.
  App::FlashMemory()->SetAutoBattle(true);
  Starts::WaitForBattle(driver);
}
}  // namespace

TEST(Story, TellsItsLinesOnceAndRecordsItsStamp) {
  TestGame game;
  // Scale counts in thousandths: 1200 is expected as 1.2. Without it, position 0 stands at scale
  // 1, and position 3 at 1.1 and moved by -200.
  ReplaceRows<CharacterTextMaster>(R"([
    {"GroupKey":"FirstLab","Position":0,"Character":"Current","Eng":"One","Color":"#FF0000"},
    {"GroupKey":"FirstLab","Position":1,"Character":"Oda","Eng":"Two","Scale":1200,"ParamString":"Shiny/x/2000"},
    {"GroupKey":"FirstLab","Position":3,"Character":"Oda","Eng":"Three"}])");
  auto panels = PanelManager::Instance();
  auto story = panels->ShowStoryAnimation(E_StoryStamp::FirstLab);
  // Asked for while the first telling is still under way. Both tasks have to end with that one
  // telling, or the lines would come round again.
  auto sameAgain = panels->ShowStoryAnimation(E_StoryStamp::FirstLab);
  game.WaitUntil([&] { return game.Shows("speech") && game.TextOf("line") == "One"; }, 2, "the first line");
  // The loop below still expects One, so a tap this early must not move the story on.
  game.Tap("story");  // which was meant for what lay there before

  struct Line {
    const char *Words, *Speaker;
    float Scale, X;
  };
  for (auto [words, speaker, scale, x] :
       {Line{"One", "leftPortrait", 1, 0}, {"Two", "rightPortrait", 1.2f, 0}, {"Three", "rightPortrait", 1.1f, -200}}) {
    game.Wait(1);
    // The story has to take the key without ending or moving on; otherwise Back would close
    // something behind it.
    EXPECT_TRUE(BackKey::Press()) << "whatever lies behind it got the key";
    EXPECT_TRUE(panels->IsStoryShow());
    EXPECT_EQ(game.TextOf("line"), words);
    EXPECT_EQ(game.Find("speech")->Get<CanvasGroup>()->Alpha(), 1);
    EXPECT_FLOAT_EQ(game.Find(speaker)->LocalScale().x, scale);
    EXPECT_FLOAT_EQ(game.Find(speaker)->LocalPosition().x, x);
    // Two quick taps count as one step. If both counted, the line Two would never be seen in the
    // next pass. After Three, the same taps end the story.
    game.DoubleTap("story");
  }
  game.Await(story, 1);
  game.Await(sameAgain, 1);
  EXPECT_FALSE(panels->IsStoryShow());
  EXPECT_TRUE(App::Repository()->User()->Get()->StoryStamp.Contains(int32_t(E_StoryStamp::FirstLab)));
}

TEST(Story, WaitsForTheWindowThatThePlayerHasOpenedMeanwhile) {
  TestGame game;
  auto window = OpenWindow<DescPopup>("Title", "Words", 900);
  // Not awaited, because it cannot finish before the window is closed further down.
  PanelManager::Instance()->ShowStoryAnimation(E_StoryStamp::FirstLab).Forget();
  game.Wait(1);
  EXPECT_FALSE(PanelManager::Instance()->IsStoryShow());
  game.Back();
  game.Wait(1);
  EXPECT_FALSE(App::Popup()->IsPopup());
  EXPECT_TRUE(PanelManager::Instance()->IsStoryShow());
}

TEST(Story, ThatWaitedInASceneThatHasGoneOpensNothingInTheNext) {
  TestGame game{{.Start = StartInAutoBattle}};
  auto open = [] { return OpenWindow<DescPopup>("Title", "Words", 900); };
  // This window keeps the dungeon's story waiting, so the request is still pending when the scene
  // is left.
  open().Forget();
  MissionGuide::ShowFarmingDungeon();
  game.Wait(1);
  IScenes::Current().ToTitle();
  game.WaitUntil([&] { return game.Shows("start"); }, 5, "the title");
  game.TapAndGo("start");
  Starts::WaitForBattle(game);
  Starts::SkipStory(game);
  // A second window is opened and closed in the new scene, as its closing is the moment at which a
  // leftover request would go on and open the dungeon's panel.
  open().Forget();
  game.Wait(1);
  game.Back();
  game.Wait(1);
  EXPECT_FALSE(PanelManager::Instance()->IsFullScreenPanelShow());
}

TEST(Story, ThatIsDueIsToldWhenTheLastTabHasClosed) {
  TestGame game{{.Start = Starts::FirstWorldBattle}};
  Starts::SkipStory(game);
  // Without a story that is due, the last check would say nothing about tabs.
  ASSERT_TRUE(BattleManager::Instance()->Contents()->GetStoryContents(PlaySession::CurrentUser()));
  auto menu = BattleUI::Instance()->CommonMenu();
  // Character opens a tab and Battle leads back to the field, which leaves no tab open.
  for (auto tab : {E_CommonMenu::Character, E_CommonMenu::Battle}) {
    menu->InvokeButton(tab);
    game.Wait(1);
  }
  EXPECT_TRUE(PanelManager::Instance()->IsStoryShow());
}

TEST(Story, OfAContentIsToldBeforeThePlayerFirstEntersItAlsoInAutoBattle) {
  TestGame game{{.Start = StartInAutoBattle}};
  auto& ui = *BattleUI::Instance();
  // The ways into a content, each with the test that tells whether the player has arrived. The
  // story's name only labels a failure.
  const struct {
    const char* Story;
    std::function<void()> Enter;
    std::function<bool()> IsInside;
  } ways[] = {
      {"FirstDungeon", MissionGuide::ShowFarmingDungeon, [&] { return ui.Panel()->IsFullScreenPanelShow(); }},
      {"FirstPatrol", [&] { ui.PatrolButtonView()->InvokeButton(); }, [] { return App::Popup()->IsPopup(); }},
      {"FirstFusion", [&] { ui.CommonMenu()->InvokeButton(E_CommonMenu::Fusion); },
       [&] { return ui.Tabs().IsShow(E_CommonMenu::Fusion); }},
  };
  for (auto& way : ways) {
    way.Enter();
    game.Wait(1);
    EXPECT_TRUE(ui.Panel()->IsStoryShow()) << way.Story;
    EXPECT_FALSE(way.IsInside()) << way.Story;
    // Enter is not called again: once the story is over, the entry that it held up has to go on by
    // itself.
    Starts::SkipStory(game);
    game.Wait(1);
    EXPECT_TRUE(way.IsInside()) << way.Story;
    // Leaves the content, so that the next way starts from the field.
    game.Back();
    game.Wait(1);
  }
}

TEST(Story, OfTheFirstPetFollowsTheQuestThatPaysItsCards) {
  TestGame game({.Start = Starts::NewBattle});
  const auto user = PlaySession::CurrentUser();
  const auto story =
      New<DataContentsControl>(ContentsControlMaster::By<&ContentsControlMaster::Story>("FirstPet").First(), user);
  auto missions = BattleManager::Instance()->Mission();
  List<Ref<RewardMaster>> paid;
  // Completes quest after quest until the story unlocks. Only the rewards of the latest quest are
  // kept, so the check at the end is about the very quest that unlocked it. Were the story open
  // from the start, paid would stay empty and the test would fail.
  while (!story->IsUnlock()) {
    const auto quest = missions->CurrentQuest()->Model();
    quest->Set(quest->Data()->TargetValue());
    // Ends the test if a quest cannot be completed, since the loop would otherwise meet the same
    // quest again and again.
    ASSERT_TRUE(game.Await(missions->CompleteAsync(quest), 5)) << quest->MissionId();
    paid = RewardMaster::By<&RewardMaster::GroupKey>(quest->Data()->Master()->Reward);
  }
  EXPECT_TRUE(paid.Find([](auto& reward) { return reward->ItemType == "Pet"; }));
}

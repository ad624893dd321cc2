/*
 * Hands missions to MissionGuide::MoveAsync and checks where the player is led: to a focus on the
 * field, a TutorialBox in a tab, an opened window or a notice. The first tests build single
 * missions with GuideTo. The last ones go through each pair of kind and parameter in
 * MissionMaster, as a newcomer, as a late player and during a boss fight. These need a clear field
 * before each mission, because IsAnswered looks at the whole screen and would take a leftover for
 * the answer.
 */
#include <gmock/gmock.h>

#include <map>

#include "app/flow/BattleGame.h"
#include "base/App.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/TutorialBox.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "engine/scene/Scenes.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/AppEnums.h"
#include "master/mission/MissionMaster.h"
#include "tools/driver/Screen.h"
#include "ui/chat/ChatView.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/MissionGuide.h"
#include "ui/shop/ShopPanel.h"

namespace {
// Builds the row by hand with nothing but a category, a kind and a parameter, so no such mission
// has to be in the tables. The tests expect true where a tab or feature is reached, and false
// where the guide points on the field or the feature is locked.
Task<bool> GuideTo(const char* kind, int32_t param = 0) {
  auto row = New<MissionMaster>();
  row->Category = "Daily";
  row->MissionType = kind;
  row->Param = param;
  return MissionGuide::MoveAsync(New<UserMissionModel>(New<UserMissionEntity>(), New<DataMission>(row)));
}

/// How many of a tab's controls are pointed at.
template <class Panel>
int FramesIn() {
  // Searches the whole tree below the panel, so boxes in other tabs don't count. The word template
  // is needed because the node's type depends on Panel.
  return int(BattleUI::Instance()->Tabs().Find<Panel>()->GetNode().template GetAllBelow<TutorialBox>().size());
}
}  // namespace

TEST(MissionGuide, PointsOnTheFieldOrLeadsToTheFeature) {
  TestGame game{{.Start = Starts::NewBattle}};
  Starts::SkipStory(game);
  auto& ui = *BattleUI::Instance();

  for (auto [kind, focus] :
       {std::pair{"AutoBattle", ui.TutorialAutoBattleFocus()}, {"UseSkill", ui.TutorialAutoSkillFocus()}}) {
    auto pointing = GuideTo(kind);
    // After three seconds the focus must still be up and the task unfinished; the task then ends
    // and takes the focus away with it.
    game.Wait(3);
    EXPECT_TRUE(focus->IsSelfActive()) << kind;
    EXPECT_FALSE(game.Await(pointing, 1));
    EXPECT_FALSE(focus->IsSelfActive()) << kind;
  }
  EXPECT_FALSE(game.Await(GuideTo("BossKill"), 0));

  // Slot 3 gets a frame. Slots 4 and 99 get none, yet the guide still leads to the tab and ends
  // with true.
  for (auto [slot, frames] : {std::pair{3, 1}, {4, 0}, {99, 0}}) {
    EXPECT_TRUE(game.Await(GuideTo("UpgradeEquip", slot)));
    EXPECT_EQ(FramesIn<CharacterPanel>(), frames) << slot;
    // Lets the frame go. Left standing, the one of slot 3 would be counted for slot 4, where none
    // is expected.
    game.Wait(4);
  }

  // A locked feature is not opened; the player reads what has to be cleared first.
  EXPECT_FALSE(game.Await(GuideTo("Ascend")));
  game.Settle();
  EXPECT_TRUE(game.Shows("Clear stage 2-10 to unlock this."));
  App::Popup()->CloseAll();
}

TEST(MissionGuide, PointsInTheShopWhenItHasComeUpHoweverLate) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  auto& tabs = BattleUI::Instance()->Tabs();
  const auto shop = tabs.Find<ShopPanel>();
  // Puts the same panel back under its tab with an opening that takes two seconds longer, so a
  // guide that pointed without waiting would find no shop yet. The lambda is a coroutine that uses
  // its capture after a pause, so the closure itself has to live until it has finished.
  tabs.Add(E_CommonMenu::Shop, shop, Kept([shop]() -> Task<> {
             co_await Delay(2, Clock::Real);  // as its first opening does, which saves
             co_await shop->InitializeAsync();
             co_await shop->ShowAsync();
           }));
  game.Await(GuideTo("UseShopEquip"));
  EXPECT_EQ(FramesIn<ShopPanel>(), 1);
}

TEST(MissionGuide, PointsInTheTabsAndOpensTheModesThatAMissionAsksFor) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  EXPECT_TRUE(game.Await(GuideTo("VarkelUpgrade")));
  EXPECT_EQ(FramesIn<CharacterPanel>(), 1);
  // The next mission leads to the same panel, so the first frame has to be gone or two would be
  // counted.
  game.Wait(4);
  EXPECT_TRUE(game.Await(GuideTo("CharacterGrowLevelUp")));
  EXPECT_EQ(FramesIn<CharacterPanel>(), 1);
  EXPECT_TRUE(game.Await(GuideTo("UseShopSkill")));
  EXPECT_EQ(FramesIn<ShopPanel>(), 1);
  EXPECT_TRUE(game.Await(GuideTo("UseEnergy")));
  game.Settle();
  // Being in the tree is not enough: the button has to be within reach of a tap, so the guide must
  // have scrolled to it.
  EXPECT_TRUE(game.Sight().TryReach(*game.Find("trade"))) << "which lies at the shop's end";
  // The tower gets a parameter that its missions really use; the other kinds are handed the same
  // number.
  const int32_t tower = MissionMaster::By<&MissionMaster::MissionType>("ChallengeTowerClear").First()->Param;
  for (auto [kind, panel] : {std::pair{"FarmingDungeonClear", "farmingPanel"},
                             {"ChallengeTowerClear", "towerPanel"},
                             {"PlayDungeonGroup", "dungeonPanel"},
                             {"PlayDefence", "defencePanel"}}) {
    game.Await(GuideTo(kind, tower));
    game.Settle();
    EXPECT_TRUE(game.Shows(panel)) << kind;
    game.Wait(1);
    // A mode may begin with its story, which has to go before Back can close the panel.
    Starts::SkipStory(game);
    game.Back();
    game.Wait(1);
  }
}

TEST(MissionGuide, ShowsAWorkAtAPieceThatHasIt) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  constexpr int32_t rareSword = 11301;
  // With this sword on, the guide has to pass the weapon over and point at the helmet.
  PlaySession::CurrentHero()->SetEquip(E_EquipSlot::Weapon,
                                       New<UserEquipModel>(EquipGenerateSystem::Generate(50, rareSword, 1), 0));
  EXPECT_TRUE(game.Await(GuideTo("UseEquipRenewal")));
  EXPECT_TRUE(game.Find("sheet/helmet")->GetBelow<TutorialBox>());
}

TEST(MissionGuide, ASecondTapOnTheWayOpensNoSecondWindow) {
  TestGame game{{.Start = Starts::FirstWorldBattle}};
  Starts::SkipStory(game);
  for (int32_t tap = 0; tap < 2; ++tap) {
    // Not awaited, so that the second call comes 0.2 seconds after the first, while that one is
    // still on its way. The three seconds below give both time to open a window.
    GuideTo("PetUpgradeTarget").Forget();
    game.Wait(0.2);
  }
  game.Wait(3);
  EXPECT_EQ(Scenes::FindAll<PetSelectPopup>().size(), 1u);
}

TEST(MissionGuide, LeadsToTheSideButtonsOnceTheyAreOpen) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  auto& ui = *BattleUI::Instance();
  for (auto [kind, entry] : {std::pair{"RaidJoin", "raid"}, {"UpgradeAscend", "ascend"}}) {
    // Listens before the guide sets off, since a click that came earlier would be missed. It shows
    // that the button itself was pressed, and not merely that its window came up.
    auto pressed = ui.Side(entry).Button()->OnClick().First();
    EXPECT_TRUE(game.Await(GuideTo(kind)));
    EXPECT_TRUE(pressed.IsDone()) << kind;
    game.Settle();
    App::Popup()->CloseAll();
  }
}

namespace {
/// One of each kind, and of each parameter, which may lead elsewhere.
std::vector<Ref<MissionMaster>> AllThatIsAskedFor() {
  std::map<std::pair<std::string, int32_t>, Ref<MissionMaster>> rows;
  // The first row of each pair stays and later ones are dropped: rows with (A, 0), (A, 0) and (A,
  // 5) leave two. The map also sorts them, so the missions run in a fixed order.
  for (auto& row : MissionMaster::GetList()) rows.try_emplace({row->MissionType, row->Param}, row);
  std::vector<Ref<MissionMaster>> kinds;
  for (auto& [kind, row] : rows) kinds.push_back(row);
  return kinds;
}

/// Something has opened, points, or is said.
bool IsAnswered() {
  auto& ui = *BattleUI::Instance();
  // Notices may be in the tree while hidden, so each is asked whether it shows.
  const auto notices = App::SystemTextCanvas()->GetNode().GetAllBelow<SystemTextView>();
  return std::ranges::any_of(notices, &SystemTextView::IsShow) || App::Popup()->IsPopup() || ui.IsPanelShow() ||
         ui.SystemText()->IsShow() || ui.ChatView()->IsFocus() || ui.TutorialAutoSkillFocus()->IsSelfActive() ||
         ui.TutorialAutoBattleFocus()->IsSelfActive() || ui.FirstTutorialBossButtonFocus()->IsSelfActive();
}

void GoBackToTheField(TestGame& game) {
  for (int32_t tries = 0; tries < 10 && IsAnswered(); ++tries) {
    if (!App::Popup()->IsPopup()) Starts::SkipStory(game);
    // Back is pressed only where something covers the field. A notice or a focus is waited out
    // instead.
    const bool covers =
        App::Popup()->IsPopup() || BattleUI::Instance()->IsPanelShow() || BattleUI::Instance()->ChatView()->IsFocus();
    covers ? game.Back() : game.Wait(1);
    game.Settle();
  }
  // Returns from this function only: the failure is recorded and the caller goes on with its next
  // mission.
  ASSERT_FALSE(IsAnswered());
  game.Wait(1);  // taps are dropped while the tabs switch
}

void ExpectAnAnswerToEach(TestGame& game) {
  // Read once for the whole run, so a fight has to last until the final mission.
  const bool isInAFight = BattleManager::Instance()->DataWorld()->IsBossStage();
  for (auto& row : AllThatIsAskedFor()) {
    SCOPED_TRACE(Format("{0} with {1}", row->MissionType, row->Param));
    const auto mission = New<DataMission>(row);
    // Empty where the mission belongs to no controlled content. Where there is one and it is
    // locked, its own message has to be on the screen.
    auto part = App::Session()->Contents()->GetContentsControl(mission->Contents());
    auto leading = MissionGuide::MoveAsync(New<UserMissionModel>(New<UserMissionEntity>(), mission));
    // Waits in steps of 0.1 seconds, 3 seconds at most, and looks as soon as there is an answer,
    // before a short notice has gone. The task is not awaited, as it may go on pointing for
    // longer.
    for (int32_t tries = 0; tries < 30 && !IsAnswered(); ++tries) game.Wait(0.1);
    EXPECT_TRUE(IsAnswered());
    game.Settle();
    if (part && !part->IsUnlock()) EXPECT_TRUE(game.Shows(part->Message()));
    if (isInAFight) EXPECT_FALSE(BattleUI::Instance()->IsPanelShow());
    GoBackToTheField(game);
  }
}
}  // namespace

TEST(MissionGuide, AnswersEveryGoOfANewcomer) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  ExpectAnAnswerToEach(game);
}

TEST(MissionGuide, AnswersEveryGoOfALatePlayer) {
  BattleGame game(Starts::LateBattle);
  Starts::SkipStory(game);
  // Marks the stories of all contents as told, so that none comes up in place of the answer.
  for (auto& row : ContentsControlMaster::GetList()) game.User().AddStoryStamp(row->StoryStamp);
  ExpectAnAnswerToEach(game);
}

TEST(MissionGuide, LeadsNowhereDuringABossFightAndSaysSo) {
  BattleGame game(Starts::LateBattle);
  game.GoToBoss();
  // The hero must outlast the whole list of missions, which takes far longer than a fight.
  game.Hero()->Status()->SetNoDieMode();
  game.Battle().SetPauseEvent(true);  // the boss neither comes to an end nor the time
  ExpectAnAnswerToEach(game);
}

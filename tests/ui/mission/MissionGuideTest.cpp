#include <gmock/gmock.h>

#include "TestGame.h"
#include "base/App.h"
#include "base/screen/TutorialBox.h"
#include "domain/data/mission/DataMission.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/Waits.h"
#include "engine/scene/Scenes.h"
#include "master/define/AppEnums.h"
#include "master/mission/MissionMaster.h"
#include "ui/hero/CharacterPanel.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/MissionGuide.h"
#include "ui/shop/ShopPanel.h"

namespace {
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
    game.Wait(3);
    EXPECT_TRUE(focus->IsSelfActive()) << kind;
    EXPECT_FALSE(game.Await(pointing, 1));
    EXPECT_FALSE(focus->IsSelfActive()) << kind;
  }
  EXPECT_FALSE(game.Await(GuideTo("BossKill"), 0));

  for (auto [slot, frames] : {std::pair{3, 1}, {4, 0}, {99, 0}}) {
    EXPECT_TRUE(game.Await(GuideTo("UpgradeEquip", slot)));
    EXPECT_EQ(FramesIn<CharacterPanel>(), frames) << slot;
    game.Wait(4);
  }

  EXPECT_FALSE(game.Await(GuideTo("Ascend")));
  game.Settle();
  EXPECT_TRUE(game.Shows("Clear stage 1-10 to unlock this."));
  App::Popup()->CloseAll();
}

TEST(MissionGuide, PointsInTheShopWhenItHasComeUpHoweverLate) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  auto& tabs = BattleUI::Instance()->Tabs();
  const auto shop = tabs.Find<ShopPanel>();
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
  game.Wait(4);
  EXPECT_TRUE(game.Await(GuideTo("CharacterGrowLevelUp")));
  EXPECT_EQ(FramesIn<CharacterPanel>(), 1);
  EXPECT_TRUE(game.Await(GuideTo("UseShopSkill")));
  EXPECT_EQ(FramesIn<ShopPanel>(), 1);
  const int32_t tower = MissionMaster::By<&MissionMaster::MissionType>("ChallengeTowerClear").First()->Param;
  for (auto [kind, panel] : {std::pair{"FarmingDungeonClear", "farmingPanel"}, {"ChallengeTowerClear", "towerPanel"}}) {
    game.Await(GuideTo(kind, tower));
    game.Settle();
    EXPECT_TRUE(game.Shows(panel)) << kind;
    game.Back();
    game.Wait(1);
  }
}

TEST(MissionGuide, ASecondTapOnTheWayOpensNoSecondWindow) {
  TestGame game{{.Start = Starts::FirstWorldBattle}};
  Starts::SkipStory(game);
  for (int32_t tap = 0; tap < 2; ++tap) {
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
  for (auto [kind, entry] : {std::pair{"PlayDefence", SideEntry::Dungeon},
                             {"RaidJoin", SideEntry::Raid},
                             {"UpgradeAscend", SideEntry::Ascend}}) {
    auto pressed = ui.Side(entry).Button()->OnClick().First();
    EXPECT_TRUE(game.Await(GuideTo(kind)));
    EXPECT_TRUE(pressed.IsDone()) << kind;
    game.Settle();
    App::Popup()->CloseAll();
  }
}

TEST(MissionGuide, TellsANewcomerWhatAClosedFeatureWaitsFor) {
  TestGame game{{.Start = Starts::NewBattle}};
  Starts::SkipStory(game);
  for (const char* kind : {"Ascend", "PlayDefence", "ChallengeTowerClear", "RaidJoin", "LabAbility", "VarkelUpgrade"}) {
    EXPECT_FALSE(game.Await(GuideTo(kind))) << kind;
    game.Settle();
    game.Tap("ok");
    EXPECT_FALSE(App::Popup()->IsPopup()) << kind;
  }
}

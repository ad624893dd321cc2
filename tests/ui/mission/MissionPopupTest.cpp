/*
 * Follows missions from their completion to the paid reward in the missions window, and on to
 * their renewal on the next day. The tests set the progress in the live models of the battle, open
 * the window and tap its rows by their place in the list. They then compare the gems, the rewarded
 * flags and what is on the screen. The window opens on the category stored last, so OpenMissions
 * writes that before it taps the button.
 */
#include "TestGame.h"
#include "battle/missions/MissionManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/ui/input/Pointer.h"
#include "framework/save/SaveDataManager.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "ui/main/MainScreen.h"
#include "ui/main/PanelManager.h"
#include "ui/main/hud/QuestMissionView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/MissionPopup.h"
#include "ui/mission/MissionPopupListView.h"
#include "ui/modes/ModeGame.h"
#include "ui/reward/RewardIconView.h"

namespace {

// Looks in the battle's current list at each call, so after a new day it finds that day's mission.
// An id that is not listed gives an empty Ref.
Ref<UserMissionModel> MissionOf(E_MissionCategory category, int32_t id) {
  return MainScreen::Battle().Mission()->GetList(category).Find([&](auto& model) { return model->MissionId() == id; });
}

Ref<UserMissionModel> DailyMission(int32_t id) { return MissionOf(E_MissionCategory::Daily, id); }

// Only reaches the goal. The reward stays unpaid until it is claimed.
void Complete(const Ref<UserMissionModel>& mission) { mission->Set(mission->Data()->TargetValue()); }

void OpenMissions(MainScreen& game, E_MissionCategory category) {
  SaveDataManager::Store().SetInt("LatestMissionCategory", int32_t(category));
  game.Tap("missions");
  game.Wait(1);
}

}  // namespace

TEST(MissionPopup, PaysOnceShowsTheWayAndClosesForTheNextDay) {
  MainScreen game;
  auto user = PlaySession::CurrentUser();
  auto mission = DailyMission(1002);
  // The test counts gems, so it would prove nothing with a reward of another type.
  ASSERT_EQ(mission->Data()->Reward()->ItemType(), E_ItemType::Gem);
  Complete(mission);
  const int32_t gems = user->Gem();

  OpenMissions(game, E_MissionCategory::Daily);
  // Two quick taps, and another one once the row is marked as had, must pay a single time: 100
  // gems and a reward of 50 make 150, not 200 or 250.
  game.DoubleTap("list/plain");  // the complete one has moved to the head
  game.Wait(3);                  // the gems that were shown have gone by themselves
  EXPECT_TRUE(game.Shows("list/plain/had"));
  game.Tap("list/plain");
  EXPECT_EQ(user->Gem(), gems + mission->Data()->Reward()->ItemValue());
  EXPECT_TRUE(user->DailyLoginStamp().Contains(20270106));

  game.Tap("list/plain[2]");  // a boss is called right here, where the list would hide its button
  game.WaitUntil([&] { return !game.Shows("tabs/daily"); }, 2, "the window's end");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::TutorialPlayNormalFirstKill)));

  game.Tap("missions");
  game.Wait(1);
  // The day passes with the window open, which has to close by itself and say why.
  game.Skip(TimeSpan::FromDays(1));
  game.WaitUntil([&] { return !game.Shows("tabs/daily"); }, 5, "the window's end");
  EXPECT_TRUE(game.Shows(Localize::Get("MissionRenewed")));
  // Looked up again by its id, not through the model held since the start.
  EXPECT_FALSE(DailyMission(1002)->IsRewarded());

  game.Tap("missions");
  game.Wait(1);
  game.Tap("list/plain[3]");  // chests are drawn in the shop
  game.WaitUntil([&] { return !game.Shows("tabs/daily"); }, 5, "the window's end");
  EXPECT_TRUE(game.Ui().Tabs().IsShow(E_CommonMenu::Shop));
}

TEST(MissionPopup, WhoHasMissedARewardReadsItWithTheWindowClosedToo) {
  MainScreen game;
  // A night passes either in the running game or between two starts. After a restart something has
  // to be claimed before the main screen is free.
  const std::function<void()> nights[] = {[&] { game.Skip(TimeSpan::FromDays(1)); },
                                          [&] {
                                            game.Restart(TimeSpan::FromDays(1));
                                            game.Tap("claim");
                                          }};
  // The nights without a missed reward come first and must stay silent; after that, the same
  // nights have to bring the notice.
  for (bool hasMissed : {false, true}) {
    for (auto& sleep : nights) {
      if (hasMissed) Complete(DailyMission(1002));
      // A restart knows only what was saved, so the completed mission has to be stored before the
      // night.
      MainScreen::Battle().SaveRepositoryWithoutServer();
      sleep();
      game.Wait(1);
      EXPECT_EQ(game.Shows(Localize::Get("MissionRenewed")), hasMissed);
      // Lets the notice go, so that it cannot be taken for that of the next night.
      game.Wait(5);
    }
  }
}

TEST(MissionPopup, AClaimedRowKeepsItsPlaceUntilTheWindowCloses) {
  MainScreen game;
  Complete(MissionOf(E_MissionCategory::Challenge, 1201));
  OpenMissions(game, E_MissionCategory::Challenge);
  EXPECT_FALSE(game.Shows("list/plain/had"));
  game.Tap("list/plain");
  game.Wait(4);
  // The row stays where it was, now marked as had. Only when the window is opened again does the
  // next mission of its kind stand there.
  EXPECT_TRUE(game.Shows("list/plain/had"));
  game.Back();
  game.Wait(1);
  game.Tap("missions");
  game.Wait(1);
  EXPECT_FALSE(game.Shows("list/plain/had")) << "the next of its kind has come for it";
}

TEST(MissionPopup, SigningInOffersNoWayAndShowsAllItsRewardsBeforeAndWhenTheyCome) {
  MainScreen game;
  const auto eightDays = MissionOf(E_MissionCategory::CreateTime, 1407);
  Complete(eightDays);
  OpenMissions(game, E_MissionCategory::CreateTime);
  const std::string task = eightDays->Data()->Desc();
  game.Reveal(task);
  // Goes from the text up to its row, so that the lookups below see this row alone.
  auto& row = game.Find(task)->GetAbove<QuestMissionView>()->GetNode();
  EXPECT_FALSE(row.Find("go")->IsSelfActive());
  const auto& rewards = eightDays->Data()->RewardGroup()->Rewards();
  // Only active cells count, since a row may hold cells that it does not use. Three rewards have
  // to give exactly three.
  EXPECT_EQ(
      std::ranges::count_if(row.GetAllBelow<RewardIconView>(), [](auto& cell) { return cell->GetNode().IsActive(); }),
      rewards.Count());
  game.Tap(task);
  for (const auto& reward : rewards) {
    // The rewards come one after another, and each has to carry the task's text as its title.
    game.WaitUntil([&] { return game.Shows(RewardIconView::NameOf(*reward)); }, 10, "the reward");
    EXPECT_EQ(game.TextOf("titleText"), task);
    game.Wait(1);
    // Some rewards wait to be dismissed; the others go by themselves.
    if (game.Shows("dismiss")) game.Back();
  }
}

TEST(MissionPopup, ATabThatWasSeenStaysMarkedWhileARewardWaitsInIt) {
  MainScreen game;
  Complete(DailyMission(1002));
  OpenMissions(game, E_MissionCategory::Daily);
  EXPECT_FALSE(game.Shows("dailyNew"));
  // A tab has no mark while it is open. On leaving it, the unclaimed reward has to bring the mark
  // back, although the tab has been seen.
  game.Tap("tabs/weekly");
  EXPECT_TRUE(game.Shows("dailyNew"));
}

TEST(MissionPopup, TheMarkOfItsButtonGoesAlsoWhereTheWindowWasOpenedElsewhere) {
  MainScreen game;
  auto& button = game.Ui().Side("missions");
  // Marked by hand, so that the mark is surely there. The window is then opened without the
  // button, whose own press could otherwise have cleared it.
  button.SetNew(true);
  MissionPopup::ShowChallengesAsync().Forget();
  game.Wait(1);
  ASSERT_TRUE(game.Shows("tabs/daily"));
  game.Back();
  game.Wait(1);
  EXPECT_FALSE(button.IsNew());
}

TEST(MissionPopup, EachRowIsPaidByItsOwnTapAlsoWhereTheGameIsKilledThen) {
  MainScreen game;
  // The gems less those that claimed challenges have paid. With 100 gems at first and a reward of
  // 50 claimed, that is 150 - 50 = 100, so the number holds only if the gems and the rewarded flag
  // are saved together. One without the other would shift it by the reward.
  auto gemsBesideMissions = [] {
    int64_t gems = PlaySession::CurrentUser()->Gem();
    for (auto& mission : New<UserMissionUseCase>()->GetAll()) {
      const bool isPaid = mission->IsRewarded() && mission->Data()->Category() == E_MissionCategory::Challenge;
      if (isPaid && mission->Data()->Reward()->ItemType() == E_ItemType::Gem)
        gems -= mission->Data()->Reward()->ItemValue();
    }
    return gems;
  };
  const int64_t before = gemsBesideMissions();
  for (auto& mission : MainScreen::Battle().Mission()->GetList(E_MissionCategory::Challenge)) {
    if (mission->MissionId() == 1201 || mission->MissionId() == 1205) Complete(mission);
  }
  OpenMissions(game, E_MissionCategory::Challenge);
  game.DoubleTap("list/plain");
  // Long enough for the claim to be taken, but short enough for the restart to cut into the
  // showing of the reward.
  game.Wait(0.6);
  EXPECT_TRUE(game.Find("list/plain/had")->IsSelfActive());

  game.Restart({}, Starts::FirstWorldBattle);
  EXPECT_EQ(gemsBesideMissions(), before);
  // Exactly one of the two is paid, whichever stood first: the double tap must not reach the row
  // after it, and the claim must outlive the restart.
  EXPECT_NE(New<UserMissionUseCase>()->GetModel(1201)->IsRewarded(),
            New<UserMissionUseCase>()->GetModel(1205)->IsRewarded());
}

TEST(MissionPopup, ATapOnTheNextClaimEndsTheRewardBeforeAndClaimsItOnce) {
  for (const double after : {0.35, 0.8, 1.7}) {  // before the reward stands, while it shows, and just when it has gone
    SCOPED_TRACE(after);
    MainScreen game;
    // Keeps at most the first three. From a list of five, the entry at index 3 is removed twice,
    // which leaves 0 to 2.
    auto due = MainScreen::Battle().Mission()->GetList(E_MissionCategory::Challenge);
    while (due.Count() > 3) due.RemoveAt(3);
    for (auto& mission : due) Complete(mission);
    const auto claimed = [&] { return due.Where([](auto& mission) { return mission->IsRewarded(); }).Count(); };
    OpenMissions(game, E_MissionCategory::Challenge);
    // The points are taken while nothing covers the list. Later a reward may lie over it, and the
    // taps then go to these fixed places, as a finger would.
    const Vec2 next = *game.Sight().TryReach(*game.Find("list/plain[1]/done")),
               third = *game.Sight().TryReach(*game.Find("list/plain[2]/done"));
    game.TapAndGo("list/plain[0]/done");
    game.Wait(after);
    EXPECT_EQ(claimed(), 1);
    Pointer::Tap(next);
    game.Wait(0.1);
    // Comes 0.1 seconds after the first tap on the same place. The pair has to end the reward
    // before and claim one row, so the count is 2 and not 3.
    Pointer::Tap(next);
    game.Wait(0.9);
    EXPECT_EQ(claimed(), 2);
    Pointer::Tap(third);
    game.Wait(3);
    EXPECT_EQ(claimed(), 3);
    EXPECT_TRUE(game.Shows("tabs/daily") && !PanelManager::Instance()->IsShowRewardPanel());
  }
}

TEST(MissionPopup, TheListStaysWhereItWasScrolledToWhenTheNextOfAKindComes) {
  MainScreen game;
  for (auto& mission : MainScreen::Battle().Mission()->GetList(E_MissionCategory::Challenge)) {
    Complete(mission);
  }
  OpenMissions(game, E_MissionCategory::Challenge);
  auto list = game.Find("list")->GetBelow<MissionPopupListView>();
  const int32_t count = list->Count();
  // The list has to hold a UseCoin row, as nothing else ends this search.
  int32_t row = 0;
  while (list->DataList()[row].Data->Data()->Mission() != E_Mission::UseCoin) ++row;
  list->ScrollTo(row);
  game.Wait(0.5);
  const int32_t first = list->Entries().front();
  // At the very top the list could jump back to its start unnoticed, so the test needs it scrolled
  // down.
  ASSERT_GT(first, 0);
  list->CellOf(row)->GetAllBelow<Button>().front()->Click();
  // A longer list shows that the next mission has been added, which is when the scroll position
  // could be lost.
  game.WaitUntil([&] { return list->Count() > count; }, 5, "the next of its kind");
  EXPECT_EQ(list->Entries().front(), first);
}

TEST(MissionPopup, AsksWhoPlaysAloneForNothingThatNeedsOthers) {
  ModeGame game;
  // Searches the lists of all categories and fetches them anew at each call, so the change of
  // account below shows without a restart.
  const auto asksFor = [&](E_Mission kind) {
    return std::ranges::any_of(MembersOf(E_MissionCategory()).All(), [&](auto& category) {
      const auto listed = game.Battle().Mission()->GetList(E_MissionCategory(category.Value));
      return bool(listed.Find([&](auto& mission) { return mission->Data()->Mission() == kind; }));
    });
  };
  for (auto kind : {E_Mission::PlayLeague, E_Mission::RaidJoin, E_Mission::PlayRaid}) EXPECT_TRUE(asksFor(kind));
  // Gives the device an account from a keychain in a folder of its own, after which the player
  // counts as playing alone. The checks above have shown that all three kinds were asked for until
  // then.
  App::Platform().DeviceAccount = New<DeviceAccount>(New<Keychain>(Files::HomeFolder() + "/own"));
  EXPECT_FALSE(asksFor(E_Mission::PlayLeague));
  EXPECT_FALSE(asksFor(E_Mission::RaidJoin));
  EXPECT_TRUE(asksFor(E_Mission::PlayRaid)) << "in a room of the player's own";
}

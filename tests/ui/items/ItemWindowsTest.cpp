/*
 * Plays the item bag and the gift mailbox the way a player would. A test puts items or gifts into
 * the running game's data, opens the window, taps nodes by their names and then compares the
 * player's holdings with what they were before. Bag() and PutGift() work on the data of the
 * current game, so each test creates its game before it calls them. Waits stand between a tap and
 * its check, because windows and badges follow the data with a delay.
 */
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleGame.h"
#include "app/flow/ending/SceneMoves.h"
#include "base/App.h"
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/E_Localize.h"
#include "tools/driver/Driver.h"
#include "ui/items/GiftPopup.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/items/ItemInventoryPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"
#include "ui/reward/result/UserLevelUpPanel.h"

namespace {

Ref<UserItemUseCase> Bag() { return New<UserItemUseCase>(); }

auto OpenInventory(Driver& game) { return game.Open<ItemInventoryPopup>(); }

// Both dates are days written as year/month/day and get midnight appended, so an end of 2027/01/04
// means the moment at which that day begins, not its last second.
void PutGift(const std::string& id, int32_t count, const std::string& start, const std::string& end,
             const char* kind = "Gem") {
  auto gift = New<DataRemoteGiftEntity::DTO>();
  gift->GiftId = id;
  gift->En = "Gift " + id;
  gift->StartDate = start + " 00:00:00";
  gift->EndDate = end + " 00:00:00";
  gift->RewardItems = {New<CustomItem>()};
  gift->RewardItems[0]->ItemType = kind;
  gift->RewardItems[0]->ItemId = 1;  // any will do for what isn't an item
  gift->RewardItems[0]->Count = count;
  auto mailbox = App::Gift()->Gifts();
  mailbox.Add(New<DataRemoteGiftEntity>(gift));
}

}  // namespace

TEST(ItemInventory, ATicketBringsWhatItPromisesOnce) {
  struct Case {
    int32_t Ticket;
    const char* Promise;
    std::function<size_t()> Held;
  };
  // Adds up the copies of every skill instead of counting entries, so a further card of a skill
  // that is already held counts too.
  auto cards = [] {
    size_t count = 0;
    for (auto& skill : App::Repository()->Skill()->GetAll()) count += size_t(skill->Count);
    return count;
  };
  const Case cases[] = {{201, "Take this piece?", [] { return App::Repository()->Equip()->GetAll().size(); }},
                        {202, "Take one card of this skill?", cards}};
  for (auto& [ticket, promise, held] : cases) {
    SCOPED_TRACE(ticket);
    TestGame game;
    // A second kind of item in the bag, so that the tap on the first cell also depends on the
    // ticket being sorted ahead of it.
    Bag()->Add(12, 5);
    Bag()->Add(ticket, 1);
    const size_t before = held();
    OpenInventory(game);
    game.Tap("bag/item");  // what can be used stands first
    auto chooseFirst = [&] {
      game.Tap("use");
      game.Wait(1);
      Scenes::FindFirst<RecyclingList>()->CellOf(0)->GetBelow<Button>()->Click();
      game.Settle();
    };
    // The first round chooses and then closes the list. Neither the holdings nor the ticket may
    // change by that; only the yes of the second round may spend it.
    chooseFirst();
    game.Tap("close");  // of the list
    EXPECT_EQ(held(), before);
    EXPECT_EQ(Bag()->GetModel(ticket)->Count(), 1);

    chooseFirst();
    // The two tickets open lists whose confirming buttons have different names, so the one on
    // screen decides which is tapped.
    game.TapAndGo(game.Shows("take") ? "take" : "confirm");
    game.Settle();
    EXPECT_TRUE(game.Shows(promise));
    game.Tap("yes");
    game.Wait(2);
    game.Back();
    game.Wait(1);
    EXPECT_EQ(held(), before + 1);
    EXPECT_EQ(Bag()->GetModel(ticket)->Count(), 0);
    EXPECT_EQ(game.TextOf("bag/item"), "x0");

    // The used-up ticket keeps its cell with x0 while the bag is open, so it can still be tapped.
    // Its use button must then open no list, or a ticket could be spent twice.
    game.Tap("bag/item");
    game.Tap("use");
    EXPECT_FALSE(game.Shows("tip"));  // of the list to choose from
  }
}

TEST(ItemInventory, TheWayToTheShopClosesBothWindows) {
  TestGame game;
  Bag()->Add(1001, 1);
  auto inventory = OpenInventory(game);
  game.Tap("bag/item");
  game.Tap("use");
  // The inventory lies below the item's details, so its answer shows that the lower window closed
  // as well. The check after it covers the details.
  game.Await(inventory.Answer, 5);
  EXPECT_FALSE(App::Popup()->IsPopup());
}

TEST(ItemInventory, DuringAFightTheWaysToTheShopSayThatItHasToWait) {
  BattleGame game(Starts::FirstWorldBattle);
  BattleFlow::Current()->Scenes().MoveToSceneForBossStage(0, false).Forget();
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 20, "the boss's stage");
  const std::string word = Localize::Get(E_Localize::MissionGuideAfterFight);
  game.Tap("gems");
  game.WaitUntil([&] { return game.Shows(word); }, 2, "the notice");
  // The first notice has to be gone before the second way is tried, or its remains would pass for
  // the answer to that tap.
  game.WaitUntil([&] { return !game.Shows(word); }, 10, "its end");

  Bag()->Add(1001, 1);
  // As one that was left open when the automatic battle went on.
  auto details = game.Open<ItemDetailPopup>(Bag()->GetModel(1001));
  game.Tap("use");
  game.WaitUntil([&] { return game.Shows(word); }, 2, "the answer");
  EXPECT_TRUE(game.Shows("use"));
  EXPECT_FALSE(details.Answer.IsDone());
}

TEST(GiftPopup, ListsTheValidNewestFirstAndGivesEachOnceAlsoAfterARestart) {
  TestGame game;
  auto open = [&] {
    // "over" has the latest start but has ended, so it would stand first if only the start
    // counted. Two rows remain, "new" before "old", which is why row[2] must be missing and the
    // first row gives 300.
    PutGift("old", 1, "2027/01/01", "2027/02/01");
    PutGift("over", 20, "2027/01/03", "2027/01/04");
    PutGift("new", 300, "2027/01/02", "2027/02/01");
    game.Open<GiftPopup>();
    game.Wait(1);
  };
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  open();
  EXPECT_FALSE(game.Shows("mailbox/row[2]"));
  game.DoubleTap("mailbox/row");
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 300);

  game.Restart();
  // The gifts are made anew after the restart, so the mark on the row can only come from what was
  // kept of the player's data.
  open();
  EXPECT_TRUE(game.Shows("mailbox/row/had"));
  game.Tap("mailbox/row");
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 300);
}

TEST(GiftPopup, AGiftForTomorrowIsMarkedThenThoughTheStageGoesOn) {
  BattleGame game(Starts::LateBattle);
  const auto& button = game.Ui().Side("gifts");
  PutGift("tomorrow", 5, "2027/01/07", "2027/02/01");
  // Gives the badge time to react, so that the first check fails if the gift is marked a day too
  // early.
  game.Wait(2);
  EXPECT_FALSE(button.IsNew());
  game.Skip(TimeSpan::FromDays(1));
  game.Wait(2);
  EXPECT_TRUE(button.IsNew());
}

TEST(GiftPopup, ExperienceLeadsToTheWindowsOfTheLevelsThatItBrings) {
  TestGame game;
  PutGift("lesson", 100, "2027/01/01", "2027/02/01", "UserExp");
  game.Open<GiftPopup>();
  game.Wait(1);
  game.TapAndGo("mailbox/row");
  ASSERT_EQ(PlaySession::CurrentUser()->Level(), 2);
  // Other windows may come before the one for the level. Up to ten rounds confirm whatever shows
  // an ok and stop as soon as the panel is there.
  for (int second = 0; second < 10 && !Scenes::FindFirst<UserLevelUpPanel>(); ++second) {
    if (game.Shows("ok")) game.TapAndGo("ok");
    game.Wait(1);
  }
  EXPECT_TRUE(Scenes::FindFirst<UserLevelUpPanel>());
}

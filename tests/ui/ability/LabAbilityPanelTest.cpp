/*
 * Buys lab abilities through the real panel and checks the refusals, the price, the way back to
 * the battle and what happens while the cloud is silent. Levels serve as indexes into the group's
 * list: at level 3, entry 3 is the next one for sale. Every test starts in a battle of the first
 * world and skips the story before it opens the lab.
 */
#include "app/flow/BattleGame.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataLabAbility.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "engine/core/Format.h"
#include "engine/net/Network.h"
#include "engine/ui/lists/ScrollView.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

TEST(Lab, SellsTheNextLevelOnceToThoseWhoHaveTheLevelAndThePrice) {
  BattleGame game(Starts::FirstWorldBattle);
  Starts::SkipStory(game);
  auto& user = BattleGame::User();
  auto levels = New<DataLabAbilityGroup>(1)->List();
  user.LevelupLabAbility(1);
  ASSERT_EQ(user.GetLabAbilityLevel(1), 3);
  const auto price = levels[3]->Pay()->PayItems().First();
  auto items = New<UserItemUseCase>();
  // Noted before anything is bought, like the coin bonus below, so that the effect of one purchase
  // can be told apart.
  const int64_t held = items->GetHasCount(price);
  const int32_t coinBonus = PlaySession::CurrentHero()->DataCharacter()->Coin();

  game.Tap("lab");
  game.Wait(1);
  Starts::SkipStory(game);
  EXPECT_EQ(game.Find("chain")->Get<ScrollView>()->Offset().y, 464);

  // A refusal has to give its reason and leave the level at 3.
  auto expectRefusal = [&](const std::string& reason) {
    game.Tap("research");
    EXPECT_TRUE(game.Shows(reason)) << reason;
    game.Tap("ok");
    EXPECT_EQ(user.GetLabAbilityLevel(1), 3);
  };
  expectRefusal(Localize::Get(E_Localize::NotEnoughUserLevel));
  // Takes the required level out of the way, so that only the price stands against the purchase.
  // Entry 4 is opened as well, so that its level can't be what stops the second tap of the double
  // tap further down.
  levels[3]->Master()->NeedLevel = levels[4]->Master()->NeedLevel = 1;
  expectRefusal(Localize::Get(E_Localize::LabAbilityNotEnoughItem) + "\n" + price->Name() + ": " + price->Desc());

  items->Add(price->ItemId(), 1000);
  game.DoubleTap("research");
  EXPECT_EQ(user.GetLabAbilityLevel(1), 4);
  // Exactly one price is gone, although the button was tapped twice.
  EXPECT_EQ(game.TextOf("points"), std::to_string(held + 1000 - price->Count()));
  EXPECT_GT(PlaySession::CurrentHero()->DataCharacter()->Coin(), coinBonus);

  game.Back();
  game.Wait(0.5);
  EXPECT_FALSE(BattleGame::Ui().IsPanelShow());
  EXPECT_TRUE(BattleGame::Battle().IsBattleScreenMode());
  // The new level must have been stored without a save being asked for here.
  game.Restart();
  EXPECT_EQ(BattleGame::User().GetLabAbilityLevel(1), 4);
}

TEST(Lab, ShowsANewLevelBeforeTheCloudHasAnswered) {
  BattleGame game(Starts::FirstWorldBattle);
  Starts::SkipStory(game);
  const auto next = New<DataLabAbilityGroup>(1)->List()[BattleGame::User().GetLabAbilityLevel(1)];
  next->Master()->NeedLevel = 1;
  const auto price = next->Pay()->PayItems().First();
  // Adds the full price, so the purchase can't fail for lack of items.
  New<UserItemUseCase>()->Add(price->ItemId(), price->Count());
  game.Tap("lab");
  game.Wait(1);
  Starts::SkipStory(game);
  const std::string before = game.TextOf("points");
  // Cut off before the purchase: the points have to change within the next second without an
  // answer.
  Network::SetSignal(Network::Signal::Silent);
  game.Tap("research");
  game.Wait(1);
  EXPECT_NE(game.TextOf("points"), before);
  Network::SetSignal(Network::Signal::Good);
}

TEST(Lab, GivesWayToWhatItsMissionsLeadTo) {
  BattleGame game(Starts::FirstWorldBattle);
  Starts::SkipStory(game);
  game.Tap("lab");
  game.Wait(1);
  Starts::SkipStory(game);
  game.Tap("lab/missions");
  game.Wait(1);
  // The mission is looked for by its task, so its place in the list doesn't matter.
  int row = 0;
  while (game.TextOf(Format("list/plain[{0}]/task", row)) != "Defeat 500 enemies") ++row;  // on the field
  game.Tap(Format("list/plain[{0}]", row));
  game.WaitUntil([&] { return !game.Shows("tabs/daily"); }, 5, "the window's end");
  game.Wait(0.5);
  // The lab lies beneath the missions window and has to close along with it, or the player would
  // not see the field.
  EXPECT_FALSE(BattleGame::Ui().IsPanelShow());
  EXPECT_TRUE(BattleGame::Battle().IsBattleScreenMode());
}

TEST(Lab, OpensAtItsLastCardForWhoHasMoreLevelsThanItStillHas) {
  BattleGame game(Starts::FirstWorldBattle);
  Starts::SkipStory(game);
  // The loop below ends one level past the count: with 10 entries the level becomes 11, which is
  // no valid index. The panel has to stop at the last card instead.
  const int32_t count = New<DataLabAbilityGroup>(1)->List().Count();
  while (BattleGame::User().GetLabAbilityLevel(1) <= count) BattleGame::User().LevelupLabAbility(1);
  game.Tap("lab");
  game.Wait(1);
  auto chain = game.Find("chain")->Get<ScrollView>();
  // An offset equal to the range means that the chain is scrolled to its very end.
  EXPECT_EQ(chain->Offset(), chain->Range());
}

/*
 * Plays through the choice of random abilities and checks which cards come, what rerolls cost,
 * what outlives a restart and when the battle stands still. HeroAtLevel makes picks due, Hold
 * records picks as if made earlier, and OfferOnly narrows what can be drawn; all of them change
 * the running session, so they come before the offer that they are to affect. CardsOnOffer then
 * waits for the cards and reads them, and TakeCard ends the pick. Tests that need a battle or a
 * restart use BattleGame, the others TestGame.
 */
#include "app/flow/BattleGame.h"
#include "base/App.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/skill/HeroSkillManager.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "engine/net/Network.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "framework/util/SeedRandom.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/define/E_Localize.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "ui/ability/AbilityOfferPanel.h"
#include "ui/ability/AbilityOffers.h"
#include "ui/ability/RandomAbilitySelectInfoPopup.h"
#include "ui/ability/RandomAbilitySelectPanel.h"
#include "ui/ability/SelectRandomAbilityPopup.h"
#include "ui/main/PanelManager.h"

namespace {

using Cards = std::vector<int32_t>;

Handle<RandomAbilitySelectPanel> OfferPanel() { return PanelManager::Instance()->GetPanel<RandomAbilitySelectPanel>(); }

Handle<AbilityCard> CardAt(Driver& game, int place) {
  return game.Find(Format("cards/card[{0}]", place))->Get<AbilityCard>();
}

/// What was drawn, once it has turned up.
Cards CardsOnOffer(Driver& game) {
  game.Wait(1.5);
  Cards cards;
  // Counts up to the first missing place, so an offer with fewer than three cards gives a shorter
  // list, and none gives an empty one. It reads the drawn id, not the displayed one: a second
  // 10000 is drawn as 10000 but displayed as 10001.
  for (int place = 0; game.Shows(Format("cards/card[{0}]", place)); ++place)
    cards.push_back(CardAt(game, place)->OriginalData()->SkillId);
  return cards;
}

// The first tap only selects a card; nothing is taken until it is confirmed.
void TakeCard(Driver& game, int place) {
  game.Tap(Format("cards/card[{0}]", place));
  game.Tap("confirm");
  game.Wait(0.4);
}

// Adds experience in small steps and stops as soon as the level is reached. A hero who is already
// there or beyond stays as he is.
Ref<UserCharacterModel> HeroAtLevel(int32_t level) {
  auto hero = PlaySession::CurrentHero();
  while (hero->Level() < level) hero->AddExp(5);
  return hero;
}

// Goes round the offer and writes the pick straight into the hero. Holding the same id again
// raises that ability by a level, so two calls with 10000 stand for level 2.
void Hold(int32_t id, E_RandomAbilityTableType group = E_RandomAbilityTableType::Default, int32_t rerolls = 0) {
  auto pick = New<UserCharacterRandomAbility>();
  pick->Ability = DataCharacterAbility::Create(id)->ToUserEquipSkill();
  pick->Group = int32_t(group);
  pick->RerollCount = rerolls;
  PlaySession::CurrentHero()->AddSelectRandomAbility(pick);
}

/// From now on the default offers draw from these alone.
void OfferOnly(const Cards& ids) {
  for (auto& row : EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(100001)) {
    // Changes the loaded rows in place and never restores a chance, so a second call in the same
    // game can only narrow the choice further. The rows that are left keep their own chances.
    if (std::ranges::count(ids, row->TargetId) == 0) row->Prob = 0;
  }
}

// The notice leads to the level-up window first, and the cards come once that is closed. The
// double tap checks in passing that a second tap does no harm.
void OpenOffersByNotice(Driver& game) {
  game.Wait(0.5);
  game.DoubleTap("pick");
  game.Wait(2);
  game.Tap("heroLevelUp/close");
}

}  // namespace

TEST(AbilityOffers, TheNoticeHoldsTheBattleThroughAllDuePicksWhichThenAct) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  // With one ability left, both picks draw the same id, and the second has to show its next level.
  OfferOnly({10000});
  auto hero = HeroAtLevel(5);
  game.Wait(0.5);
  EXPECT_EQ(game.TextOf("pick/picks"), "2");

  OpenOffersByNotice(game);
  // Compared exactly during both picks, so the clock may not move even between the first offer and
  // the second.
  const float stoppedAt = BattleGame::Battle().PlayTime();
  for (auto [title, shown] : {std::pair{"Choose your first ability", 10000}, {"Choose an ability", 10001}}) {
    EXPECT_EQ(CardsOnOffer(game), Cards{10000});
    EXPECT_EQ(game.TextOf("offer/banner"), title);
    EXPECT_EQ(CardAt(game, 0)->DisplayData()->EquipSkillId(), shown);
    EXPECT_EQ(BattleGame::Battle().PlayTime(), stoppedAt);
    TakeCard(game, 0);
  }
  game.Wait(0.5);
  EXPECT_GT(BattleGame::Battle().PlayTime(), stoppedAt);
  EXPECT_FALSE(BattleGame::Hero()->DataHero()->DamageBonus().empty());
  EXPECT_FALSE(game.Shows("pick"));
  EXPECT_FALSE(game.Shows("offer"));

  // No save is asked for here, so the picks must have been stored as they were taken.
  game.Restart();
  EXPECT_EQ(PlaySession::CurrentHero()->SelectAbilitySkillCount(), 2);
}

TEST(AbilityOffers, WhoFallsAsleepOverOneFindsTheHeroFurtherOn) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  HeroAtLevel(2);
  // After 10 seconds without a touch the battle should go on. Each panel is checked 7 seconds
  // after it was opened, when the battle must still stand, and at 17 seconds, when it must have
  // run for more than 3.
  SetConfig("ScreenSaverTime", 10);
  game.Wait(0.5);
  game.Tap("pick");
  for (const char* panel : {"heroLevelUp", "offer"}) {
    SCOPED_TRACE(panel);
    game.Wait(2);
    EXPECT_TRUE(game.Shows(panel));
    const float stoppedAt = BattleGame::Battle().PlayTime();
    game.Wait(5);
    EXPECT_EQ(BattleGame::Battle().PlayTime(), stoppedAt);
    game.Wait(10);
    EXPECT_GT(BattleGame::Battle().PlayTime(), stoppedAt + 3);
    if (game.Shows("heroLevelUp")) game.Tap("heroLevelUp/close");
  }
  game.Tap("cards/card[0]");
  // Lets the touch take effect before the time is noted; the 5 seconds that follow stay below the
  // limit of 10.
  game.Wait(0.1);
  const float backAt = BattleGame::Battle().PlayTime();
  game.Wait(5);
  EXPECT_EQ(BattleGame::Battle().PlayTime(), backAt) << "the cards are read in peace again";
  TakeCard(game, 0);
  EXPECT_EQ(PlaySession::CurrentHero()->SelectAbilitySkillCount(), 1);
}

TEST(AbilityOffers, TheAutomaticBattleGoesOnBehindThoseThatNobodyAnswers) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  auto hero = PlaySession::CurrentHero();
  while (!hero->IsMaxGrowLevel()) hero->GrowLevelUp();
  SetConfig("ScreenSaverTime", 10);
  game.Tap("autoBattle");
  game.WaitUntil([] { return !App::Popup()->IsPopup(); }, 15, "the end of its explanation");
  // Waits for the boss stage and then for the idle stage after it, without a touch that would
  // count as an answer.
  auto sleepThroughABoss = [&] {
    game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 180, "the boss");
    game.WaitUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 180, "the idle stage");
  };
  game.Tap("pick");
  game.Wait(2);
  sleepThroughABoss();
  // The free choice has stayed open through a whole boss fight and can still be answered; the next
  // offer follows it and is then left alone in the same way.
  game.Tap("freeChoice/offer[1]");
  game.Tap("freeChoice/confirm");
  game.Wait(2);
  EXPECT_TRUE(game.Shows("offer"));
  sleepThroughABoss();
  game.WaitUntil([&] { return game.Shows("pick"); }, 30, "the notice of those that are still due");
  // Only the confirmed free choice counts. The offer that nobody answered must not have picked a
  // card by itself.
  EXPECT_EQ(hero->SelectAbilitySkillCount(), 1);
}

TEST(AbilityOffers, AFullyGrownHeroBeginsEachRunWithAFreeChoiceABonusAndWhatSuitsIt) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  auto hero = PlaySession::CurrentHero();
  // At level 1 no pick comes from levels, so the three that the notice counts below are all due to
  // growth: the free choice, the bonus and one more offer.
  ASSERT_EQ(hero->Level(), 1);
  while (!hero->IsMaxGrowLevel()) hero->GrowLevelUp();
  game.Wait(0.5);
  EXPECT_EQ(game.TextOf("pick/picks"), "3");

  game.DoubleTap("pick");
  game.Tap("freeChoice/offer[1]");
  game.Tap("freeChoice/confirm");
  // Called only for its wait, so that the bonus cards are there to be taken.
  CardsOnOffer(game);
  EXPECT_EQ(game.TextOf("offer/banner"), "Bonus! Choose another ability");
  TakeCard(game, 0);
  constexpr int32_t attacks = 1;
  // The third offer may hold attacks alone, whatever the table would otherwise allow.
  for (int32_t card : CardsOnOffer(game)) EXPECT_EQ(EquipSkillMaster::Get(card)->RandomAbilityType, attacks) << card;
  TakeCard(game, 0);
  game.Wait(0.5);
  EXPECT_FALSE(game.Shows("pick"));
  EXPECT_FALSE(game.Shows("offer"));

  EXPECT_EQ(AbilityOffers::PendingCount(HeroAtLevel(2)), 0) << "the free choice was the first one";
  // Level 4 is enough for the next ordinary pick, although the growth has already brought three.
  EXPECT_EQ(AbilityOffers::PendingCount(HeroAtLevel(4)), 1);
}

TEST(AbilityOffers, NothingIsDueWhereAllThatCouldBeOfferedIsHeld) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  auto hero = PlaySession::CurrentHero();
  // A hero with no abilities has three picks due after the same growth, as the test above shows.
  // With these five attacks held, one is left.
  for (int32_t attack : {14000, 14100, 14200, 14300, 14400}) Hold(attack);
  while (!hero->IsMaxGrowLevel()) hero->GrowLevelUp();
  game.Wait(0.5);
  ASSERT_EQ(game.TextOf("pick/picks"), "1");  // the bonus, but no sixth attack

  game.DoubleTap("pick");
  CardsOnOffer(game);
  TakeCard(game, 0);
  game.Wait(0.5);
  EXPECT_FALSE(game.Shows("pick"));
}

TEST(AbilityOffers, OneLeftOpenAtAKillComesBackWithTheCardsThatWerePaidFor) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  HeroAtLevel(2);
  BattleGame::User().AddGem(500, false);
  const int32_t gems = BattleGame::User().Gem();
  // Puts the level and the gems into the save before the offer opens; the restart below has to
  // find both.
  game.Await(BattleGame::Battle().SaveInPassing());
  OpenOffersByNotice(game);
  const Cards first = CardsOnOffer(game);
  ASSERT_EQ(first.size(), 3u);
  Network::SetSignal(Network::Signal::Silent);  // they don't wait for the cloud
  for (const char* control : {"rerollGems", "yes"}) game.Tap(control);
  const Cards paid = CardsOnOffer(game);
  Network::SetSignal(Network::Signal::Good);
  for (int32_t card : paid) EXPECT_EQ(std::ranges::count(first, card), 0) << "turned down a moment before";

  // Nothing has been taken and no save was asked for since the reroll, so the payment and the new
  // cards must have been stored by the reroll itself.
  game.Restart();
  Starts::SkipStory(game);
  // The first paid reroll costs 100. The reopened offer remembers it: one of three is used and the
  // next costs 200.
  EXPECT_EQ(BattleGame::User().Gem(), gems - 100);
  ASSERT_EQ(PlaySession::CurrentHero()->Level(), 2);
  OpenOffersByNotice(game);
  EXPECT_EQ(CardsOnOffer(game), paid);
  EXPECT_EQ(game.TextOf("rerolls"), "Rerolls used: 1/3");
  EXPECT_EQ(game.TextOf("price"), "x200");
}

TEST(AbilityOffers, ACardThatWasPaidForIsTakenBeforeTheCloudHasAnswered) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  HeroAtLevel(2);
  BattleGame::User().AddGem(500, false);
  OpenOffersByNotice(game);
  CardsOnOffer(game);
  Network::SetSignal(Network::Signal::Silent);
  for (const char* control : {"rerollGems", "yes"}) game.Tap(control);
  CardsOnOffer(game);
  TakeCard(game, 0);
  // Nothing waits between the signal's return and the check, so the pick has to be in the hero's
  // list already.
  Network::SetSignal(Network::Signal::Good);
  EXPECT_EQ(PlaySession::CurrentHero()->SelectAbilitySkillCount(), 1);
}

TEST(AbilityOffers, EachPickOutlivesAKillAlsoWhereMoreAreDue) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  HeroAtLevel(5);
  // Saves the hero before the pick, so what the restart brings back of the pick itself must have
  // been stored later.
  game.Await(BattleGame::Battle().SaveInPassing());
  OpenOffersByNotice(game);
  CardsOnOffer(game);
  TakeCard(game, 0);
  const int32_t due = AbilityOffers::PendingCount(PlaySession::CurrentHero());
  ASSERT_GT(due, 0);

  game.Restart();
  // If the pick were lost, one more would be due here than before the restart.
  EXPECT_EQ(AbilityOffers::PendingCount(PlaySession::CurrentHero()), due);
}

TEST(AbilityOffers, RerollsAreFreeThenDearerEachTimePaidOnceAndLimited) {
  TestGame game;
  auto hero = HeroAtLevel(2);
  auto user = PlaySession::CurrentUser();
  // Allows one free reroll, which has to be used up before the button asks for gems.
  HeroSkillMaster::Get("ExtraReroll")->SkillValue = 1;
  Hold(13400, E_RandomAbilityTableType::Special);
  // Sets the purse to exactly 250: enough for the first paid reroll at 100, but the 150 left fall
  // short of the second at 200.
  user->RemoveGem(user->Gem());
  user->AddGem(250, false);
  auto offers = AbilityOffers::ShowRandomAbilitySelect();
  CardsOnOffer(game);
  game.Tap("cards/card[0]");

  // Two quick taps may use up only one reroll, hence 1/3 and not 2/3. The card selected before has
  // gone, so there is nothing to confirm either.
  game.DoubleTap("rerollFree");
  CardsOnOffer(game);
  EXPECT_EQ(game.TextOf("rerolls"), "Rerolls used: 1/3");
  EXPECT_FALSE(game.Find("confirm")->Get<Button>()->IsInteractable());
  EXPECT_FALSE(game.Shows("about")) << "a card that has gone";

  const Cards free = CardsOnOffer(game);
  game.DoubleTap("rerollGems");  // without looking: it stands where the free one was
  game.Tap("no");
  EXPECT_EQ(user->Gem(), 250);
  EXPECT_EQ(CardsOnOffer(game), free);
  game.Tap("rerollGems");
  // Two quick taps on the confirmation pay once: 250 - 100 = 150.
  game.DoubleTap("yes");
  const Cards paid = CardsOnOffer(game);
  EXPECT_EQ(user->Gem(), 150);
  EXPECT_EQ(game.TextOf("price"), Localize::GetWithArgs(E_Localize::NotEnoughCountFormat, "x200"));

  // Asks for the grey look and not for IsInteractable, because the button still takes taps while
  // grey and answers them with a window that has to be closed with ok.
  auto looksUsable = [&] { return !game.Find("rerollGems")->Get<Button>()->IsGrey(); };
  EXPECT_FALSE(looksUsable());
  game.Tap("rerollGems");  // too dear
  game.Tap("ok");
  EXPECT_EQ(CardsOnOffer(game), paid);
  user->AddGem(1000, false);
  // No confirmation is tapped this time: it is asked for at the first paid reroll only.
  game.Tap("rerollGems");
  const Cards last = CardsOnOffer(game);
  EXPECT_FALSE(looksUsable());
  game.Tap("rerollGems");  // beyond the limit
  game.Tap("ok");
  // After the gift there were 1150 gems. The third reroll took 200, and the refused fourth took
  // nothing.
  EXPECT_EQ(user->Gem(), 950);

  TakeCard(game, 2);
  ASSERT_TRUE(offers.IsDone());
  auto pick = hero->SelectAbilitySkillsForDTO().Last();
  // One free and two paid rerolls make three. The record also keeps the cards of the last draw, of
  // which the one at place 2 was taken.
  EXPECT_EQ(pick->RerollCount, 3);
  EXPECT_EQ(OfferPanel()->GetRerollCount(), 0) << "what was paid for uses up no free one that comes later";
  EXPECT_EQ(pick->List.Items(), last);
  EXPECT_EQ(pick->Ability->SkillId, last[2]);
}

TEST(AbilityOffers, ARerollBringsSomethingNewOrCostsNothing) {
  // Three cards out of four abilities can always differ from the last three. With only three
  // abilities left, a reroll could bring nothing but the same cards, so its button must be locked.
  for (const Cards& left : {Cards{10000, 10100, 10200, 10300}, {10000, 10100, 10200}}) {
    SCOPED_TRACE(left.size());
    TestGame game;
    OfferOnly(left);
    HeroAtLevel(2);
    const auto user = PlaySession::CurrentUser();
    user->AddGem(1000, false);
    const int32_t gems = user->Gem();
    AbilityOffers::ShowRandomAbilitySelect().Forget();
    Cards before = CardsOnOffer(game);
    if (left.size() == 3) {
      EXPECT_FALSE(game.Find("rerollGems")->Get<Button>()->IsInteractable());
      continue;
    }
    for (int reroll = 1; reroll <= 3; ++reroll) {
      game.Tap("rerollGems");
      if (reroll == 1) game.Tap("yes");
      const Cards after = CardsOnOffer(game);
      EXPECT_EQ(after.size(), 3u);
      // Compares without regard to order, since the same three cards in other places would be
      // nothing new.
      EXPECT_FALSE(std::ranges::is_permutation(after, before)) << reroll;
      before = after;
    }
    // The three rerolls cost 100, 200 and 300.
    EXPECT_EQ(user->Gem(), gems - 600);
  }
}

TEST(AbilityOffers, CardsFollowFromTheStartOfTheRunAndTheRerollsOfEarlierPicks) {
  using enum E_RandomAbilityTableType;
  // The seed is the start of the run plus an offset for the group, so that default and bonus
  // offers draw from different sequences.
  for (auto [group, seedOffset] : {std::pair{Default, 0}, {Bonus, 1}}) {
    TestGame game;
    auto hero = HeroAtLevel(8);
    auto user = PlaySession::CurrentUser();
    Hold(10000, group, 2);
    Hold(10100, group);
    SeedRandom generator(int32_t(user->CreateTs() + seedOffset));
    // Every earlier draw of the group has used up one index: the first held pick took 1 draw and 2
    // rerolls, the second 1 draw, which makes 4. The fifth index is the one that decides the cards
    // expected here.
    for (int draw = 0; draw < 4; ++draw) generator.RandomForSeedIndex();
    auto expected = EquipGenerateSystem::RandomAbility(New<DeckRandomAbililtyUseCase>(user, hero)->GetDeck(Default),
                                                       100001, 3, generator.RandomForSeedIndex());

    AbilityOffers::ShowRandomAbilitySelectForBonus(group, 3).Forget();
    EXPECT_EQ(CardsOnOffer(game), expected.Select([](auto& skill) { return skill->SkillId; }).Items());
    TakeCard(game, 0);
    // Two were held in this group and one has just been taken.
    EXPECT_EQ(hero->GetSelectAbilityCount(int32_t(group)), 3);
  }
}

TEST(AbilityOffers, AnAbilityAtItsLastLevelIsNotOfferedAndAnOfferWithoutCardsEnds) {
  TestGame game;
  auto hero = HeroAtLevel(17);
  OfferOnly({10000});
  // Five picks bring the ability to its last level, and as the table offers nothing else, no card
  // is left to draw.
  for (int level = 0; level < 5; ++level) Hold(10000);
  // Has to be finished at once, without a panel and without a wait, or the battle would stand
  // still before an empty offer.
  EXPECT_TRUE(AbilityOffers::ShowRandomAbilitySelect().IsDone());
  EXPECT_EQ(hero->SelectAbilitySkillCount(), 5);
  EXPECT_FALSE(game.Shows("offer"));

  auto choice = game.Open<SelectRandomAbilityPopup>(424242, PlaySession::CurrentUser(), hero);
  // A choice without cards ends by itself too, and its answer is empty.
  EXPECT_FALSE(game.Await(choice.Answer));
}

TEST(AbilityOffers, ACardTellsItsLevelAndItsValue) {
  TestGame game;
  HeroAtLevel(6);
  OfferOnly({10000});
  // Held twice, the ability is at level 2, so its card offers level 3: the pips 0 to 2 show and
  // pip 3 doesn't, and the id it would give is 10002.
  Hold(10000);
  Hold(10000);
  AbilityOffers::ShowRandomAbilitySelect().Forget();
  game.Wait(0.9);  // before the last pip blinks
  EXPECT_TRUE(game.Shows("card/pip[2]"));
  EXPECT_FALSE(game.Shows("card/pip[3]"));
  game.Tap("cards/card[0]");
  for (int32_t told : {10002, 10001})  // what he would get, and what he has
    EXPECT_TRUE(game.TextOf("about/desc").contains(DataCharacterAbility::Create(told)->DescPoint()));
  TakeCard(game, 0);
  EXPECT_FALSE(OfferPanel()->GetNode().IsSelfActive());
}

TEST(AbilityOffers, SpecialOnesAndFreeChoicesGiveWhatWasConfirmed) {
  TestGame game;
  auto hero = HeroAtLevel(20);
  AbilityOffers::ShowOneSpecialOffer(PlaySession::CurrentUser(), hero, 0).Forget();
  const Cards cards = CardsOnOffer(game);
  TakeCard(game, 1);
  ASSERT_EQ(hero->SelectSpecialAbilitySkills().Count(), 1);
  EXPECT_EQ(hero->SelectSpecialAbilitySkills().First()->EquipSkillId(), cards.at(1));
  // One special ability is held by now, so the call with 1 finishes without an offer.
  EXPECT_TRUE(AbilityOffers::ShowOneSpecialOffer(PlaySession::CurrentUser(), hero, 1).IsDone());

  // Only takes chances away, so the order of this list has no effect on the popup: 11000 stands
  // first here but is expected at offer[1].
  OfferOnly({11000, 10100});
  auto choice = game.Open<SelectRandomAbilityPopup>(100001, PlaySession::CurrentUser(), hero);
  // Going back must not end the choice, and confirming with nothing selected only brings up a
  // window to dismiss.
  game.Back();
  game.Tap("confirm");
  game.Tap("ok");
  game.Tap("offers/offer[0]");
  // A second tap moves the selection, so just this one is confirmed.
  game.Tap("offers/offer[1]");
  game.Tap("confirm");
  EXPECT_EQ(game.Await(choice.Answer)->SkillId, 11000);
}

TEST(AbilityOffers, TheListOfPicksNumbersAllButBonuses) {
  TestGame game;
  Hold(10000);
  Hold(10100, E_RandomAbilityTableType::Bonus);
  Hold(13000, E_RandomAbilityTableType::Special);
  Hold(11000);
  auto window = game.Open<RandomAbilitySelectInfoPopup>(PlaySession::CurrentHero());
  game.Wait(1);
  // A bonus takes up a row but no number, so the third row shows 2 and not 3.
  for (int row = 0; auto number : {"1", "Bonus", "2"})
    EXPECT_EQ(game.TextOf(Format("picks/number[{0}]", row++)), number);
  game.Tap("held/slot[0]");
  EXPECT_EQ(game.TextOf("name"), "Stout Heart");
  // The first step back closes the ability's details, the second the list itself, which lets the
  // answer below arrive.
  game.Back();
  game.Back();
  game.Await(window.Answer);
}

TEST(AbilityOffers, EachCardHasRoomForWhatItsAbilityDoes) {
  for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
    // The language is an option of the start, so each one needs a game of its own.
    Driver::Options options;
    options.Language = language;
    TestGame game(options);
    HeroAtLevel(2);
    // Opened for its three cards only, which are then filled again and again with every ability of
    // the table.
    AbilityOffers::ShowRandomAbilitySelect().Forget();
    CardsOnOffer(game);
    std::vector<Handle<RandomAbilitySelectPanelItem>> cards;
    for (int place = 0; place < 3; ++place) cards.push_back(CardAt(game, place)->Get<RandomAbilitySelectPanelItem>());

    const auto& offered = EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(100001);
    for (size_t index = 0; index < offered.size(); ++index) {
      // Levels have consecutive ids, so an ability that starts at 10000 and has five levels ends
      // at 10004.
      const int32_t first = offered[index]->TargetId, last = first + EquipSkillMaster::Get(first)->MaxLevel - 1;
      auto skill = DataCharacterAbility::Create(last)->ToUserEquipSkill();  // also tells what the one below gives
      auto& card = cards[index % cards.size()];
      card->InitializeAsunc(skill, skill, 0).Forget();
      card->PlayAsync().Forget();
      // Waits only when the last of the three cards has been filled, so that one look checks three
      // abilities.
      if (index % cards.size() < cards.size() - 1) continue;
      game.Wait(0.3);
      // The message names the last ability filled, but the fault may be on any of the three cards.
      EXPECT_THAT(game.Faults(), testing::IsEmpty()) << ToText(language) << " " << skill->SkillId;
    }
  }
}

/*
 * Works the hero panel and the windows around it by taps, and compares what they show with the
 * models, the purse and the hero in the fight. Each test builds its own game and sets the purse to
 * an amount that makes the next purchase possible, impossible or possible just once. Where a test
 * restarts the game, the checks behind it ask what was stored. Handles and models taken before a
 * step are compared after it where the same object has to live on.
 */
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/preset/UserPresetRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "engine/render/components/Light.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scenes.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Localize.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "ui/ascension/AscendPopup.h"
#include "ui/ascension/AscendStatusUpPopup.h"
#include "ui/hero/HeroGame.h"
#include "ui/hero/HeroPictureView.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/hero/VarkelUpgradePopup.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/hero/select/CharacterSelectPopup.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/icons/UICharacter3DView.h"

TEST(HeroPanel, ShowsTheNumbersOfTheHeroOnTheField) {
  HeroGame game(Starts::LateBattle);
  auto shown = [&](const std::string& row) { return game.TextOf("stats/" + row + "/value"); };
  // The expected text comes from the hero who is fighting, not from the stored model, and is read
  // at the moment of the call, after the reset.
  auto ofField = [&](E_CharacterStatus status) {
    auto stat = CharacterStatusEntityExtension::GetStatusEntity(game.OnField()->DataHero(), status);
    stat->SetHero(game.OnField()->DataHero());
    return stat->GetString();
  };
  game.OpenPanel();
  const std::string before = shown("atk");

  game.SetHeld(7, 1'000'000);
  game.Tap("training");
  game.Tap("reset");
  // One reset costs 1500 gems, so this pays for exactly one. They arrive while the question is
  // already open.
  game.SetGems(1500);
  game.Tap("yes");
  game.Wait(1);
  game.Back();
  game.Wait(1);
  game.Tap("close");
  // Without this check the two below could pass although the reset had changed nothing.
  EXPECT_NE(shown("atk"), before);
  EXPECT_EQ(shown("atk"), ofField(E_CharacterStatus::Attack));
  EXPECT_EQ(shown("hp"), ofField(E_CharacterStatus::Hp));
}

TEST(HeroPanel, TheSunOfTheStageDoesNotBleachItsFigure) {
  HeroGame game;
  game.OpenPanel();
  auto reaches = [](const char* layer) {
    // Counts the directional lights whose layers include the given one. If the light of the stage
    // also reached the figure's layer, the count there would be 2 instead of 1.
    return std::ranges::count_if(Scenes::FindAll<Light>(), [&](auto& light) {
      return light->Kind == LightKind::Directional && light->Layers.Has(Layers::Index(layer));
    });
  };
  EXPECT_EQ(reaches("UICharacter"), 1);
  EXPECT_EQ(reaches("Default"), 1);
}

TEST(HeroPanel, ItsFigureRestsWhileItIsHidden) {
  HeroGame game;
  game.OpenPanel();
  auto view = game.Find("picture")->Get<HeroPictureView>()->Character3DView();
  EXPECT_TRUE(view->Light()->IsActive());
  game.Back();
  game.Wait(0.5);
  EXPECT_FALSE(view->GetNode().IsActive());
  game.OpenPanel();
  // This asks the view found before the panel was hidden, so the panel has to bring back the same
  // one.
  EXPECT_TRUE(view->Light()->IsActive());
}

TEST(HeroPanel, APetSlotIsPaidOnceAndItsPetJoinsAndLeavesTheField) {
  HeroGame game;
  New<UserPetUseCase>()->Add(2, 500);
  game.OpenPanel();
  // A slot costs 5000 gems. With 4999 the tap ends in a message to be closed with ok; with 5001
  // the question comes, and the double tap on yes may pay only once, which leaves 1.
  for (int32_t gems : {4999, 5001}) {
    game.SetGems(gems);
    game.Tap("pet3/unlock");
    gems < 5000 ? game.Tap("ok") : game.DoubleTap("yes");
  }
  EXPECT_EQ(game.User()->Gem(), 1);
  // The tap went to the third slot, yet the second one opens: slots are bought in order, whichever
  // lock is tapped.
  EXPECT_FALSE(game.Shows("pet2/unlock"));
  EXPECT_TRUE(game.Shows("pet3/unlock"));

  const size_t pets = game.Battle().PlayerManager()->Pets().size();
  game.Tap("pet2/cell");
  game.Tap("list/pet[1]");
  game.Tap("up");
  // The second tap of the pair must not put another pet on the field, hence exactly one more
  // below.
  game.DoubleTap("change");
  // Slots count from 0 here, so index 1 is the slot shown as pet2. An empty slot holds 0, as the
  // check after the removal shows.
  EXPECT_EQ(game.Model()->PetIds()[1], 2);
  EXPECT_EQ(game.Battle().PlayerManager()->Pets().size(), pets + 1);

  game.Tap("pet2/cell");
  game.Tap("remove");
  EXPECT_EQ(game.Model()->PetIds()[1], 0);
  EXPECT_EQ(game.Battle().PlayerManager()->Pets().size(), pets);
}

TEST(HeroPanel, APetAtItsLastLevelAsksForNoMoreCards) {
  HeroGame game;
  // The cards must last up to level 5. The loop below taps for as long as the window shows the
  // button, so it relies on the button going away at the last level.
  New<UserPetUseCase>()->Add(2, 5000);
  game.Open<PetSelectPopup>(0);
  game.Tap("list/pet[1]");
  while (game.Shows("up")) game.Tap("up");
  EXPECT_EQ(game.TextOf("growth/petLevel"), "Lv.5");
  for (const char* count : {"growth/cardBar/cardCount", "list/pet[1]/cards/count"})
    EXPECT_NE(game.TextOf(count).find("MAX"), std::string::npos) << game.TextOf(count);
}

TEST(HeroPanel, TheGrowMarkGoesByThePriceOfTheNextLevel) {
  HeroGame game;
  auto prices = New<DataPayGroup>(game.Model()->DataCharacter()->Master()->GrowPayGroupId);
  auto price = prices->GetLevel(game.Model()->GrowLevel() + 1)->PayItems().First();
  // The test needs rising prices. If the next level costs 10, the purse gets 20 and keeps 10 after
  // the purchase; only when the level after that costs more than 10 does the mark have to go.
  ASSERT_GT(prices->GetLevel(game.Model()->GrowLevel() + 2)->PayItems().First()->Count(), price->Count());
  game.SetHeld(price->ItemId(), 2 * price->Count());
  game.OpenPanel();
  EXPECT_TRUE(game.Shows("growNew"));
  for (auto name : {"grow", "up", "close"}) game.Tap(name);
  EXPECT_FALSE(game.Shows("growNew"));
}

TEST(HeroPanel, TheGrowMarkKnowsOfLevelsThatWereBoughtBesideThePanel) {
  HeroGame game;
  const DataPayGroup prices(game.Model()->DataCharacter()->Master()->GrowPayGroupId);
  auto price = prices.GetLevel(game.Model()->GrowLevel() + 1)->PayItems().First();
  game.SetHeld(price->ItemId(), 2 * price->Count());
  game.OpenPanel();
  ASSERT_TRUE(game.Shows("growNew"));
  game.Back();
  game.Wait(0.5);
  // The level is bought in the window behind the player button while the panel is closed, so the
  // panel cannot learn of it from its own buttons.
  for (auto name : {"player", "grow", "up", "close"}) game.Tap(name);
  game.Back();
  game.Wait(0.5);
  game.OpenPanel();
  EXPECT_FALSE(game.Shows("growNew"));
}

TEST(HeroPanel, TheSelectionKeepsTheGrowMarkWhileTheHeroCanGrowOn) {
  HeroGame game;
  auto prices = New<DataPayGroup>(game.Model()->DataCharacter()->Master()->GrowPayGroupId);
  // Counts from the growth level at the time of the call, so the purse has to be filled before the
  // first purchase moves that level.
  auto price = [&](int32_t levels) { return prices->GetLevel(game.Model()->GrowLevel() + levels)->PayItems().First(); };
  // Exactly two levels can be paid. With prices of 10 and 15 the purse holds 25: the first
  // purchase leaves 15 and the mark stays, the second leaves nothing and it goes.
  game.SetHeld(price(1)->ItemId(), price(1)->Count() + price(2)->Count());
  game.OpenPanel();
  game.Tap("heroes");
  for (bool canGrowOn : {true, false}) {
    EXPECT_TRUE(game.Shows("growNew"));
    for (auto name : {"grow", "up", "close"}) game.Tap(name);
    EXPECT_EQ(game.Shows("growNew"), canGrowOn);
  }
}

TEST(HeroPanel, WhatAGrownHeroGivesToAllServesItAtOnce) {
  HeroGame game(Starts::LateBattle);
  auto hero = game.Model();
  const auto& rows =
      HeroAbilityMaster::By<&HeroAbilityMaster::GroupKey>(hero->DataCharacter()->Master()->AbilityGroupId);
  // Takes the first ability for all heroes above the present growth level. The loop below raises
  // the hero through the model to one level short of it, so for a gift at level 30 it stops at 29
  // and the single tap on the button brings the gift.
  auto gift = rows.Find([&](auto& row) { return row->ApplyType == "All" && row->Level > hero->GrowLevel(); });
  while (hero->GrowLevel() + 1 < gift->Level) hero->GrowLevelUp();
  auto prices = New<DataPayGroup>(hero->DataCharacter()->Master()->GrowPayGroupId);
  for (auto& item : prices->GetLevel(gift->Level)->PayItems()) game.SetHeld(item->ItemId(), item->Count());
  game.OpenPanel();
  for (auto name : {"grow", "up"}) game.Tap(name);  // who leaves the window open fights on behind it
  EXPECT_EQ(hero->GrowLevel(), gift->Level);

  // The attack is read before everything is calculated anew. Had the tap left the gift out, the
  // full calculation would add it now and the two values would differ.
  const int64_t attack = hero->DataCharacter()->Atk();
  hero->UpdateAllCharacterAbility(New<UserCharacterUseCase>()->GetAllCharacterAbilities());
  EXPECT_EQ(attack, hero->DataCharacter()->Atk());
}

TEST(HeroPanel, APresetBringsItsHeroBack) {
  HeroGame game(Starts::LateBattle);
  const int32_t first = game.Model()->HeroId();
  game.OpenPanel();
  for (auto name : {"presets/preset[2]", "save", "yes", "ok", "heroes"}) game.Tap(name);
  // The second cell is hero 21, so this picks someone other than the hero saved in the preset,
  // whoever that is.
  game.Tap(first == 21 ? "list/hero[2]" : "list/hero[1]");
  game.Tap("change");
  game.Wait(0.5);
  // If the change had failed, the last check would pass without the preset doing anything.
  ASSERT_NE(game.OnField()->DataHero()->HeroId(), first);

  App::FlashMemory()->AutoBattle = true;
  game.Tap("presets/preset[2]");
  // Switched back before the message is checked, because the load that follows must not be
  // refused.
  App::FlashMemory()->AutoBattle = false;
  EXPECT_TRUE(game.Told(E_Localize::CantPresetByAutoBattle));
  for (auto name : {"presets/preset[2]", "load", "ok"}) game.Tap(name);
  game.Restart();
  EXPECT_EQ(game.OnField()->DataHero()->HeroId(), first);
}

TEST(HeroPanel, APresetIsStoredByTheTimeTheGameSaysSo) {
  HeroGame game(Starts::LateBattle);
  game.OpenPanel();
  for (auto name : {"presets/preset[1]", "save", "yes"}) game.Tap(name);
  ASSERT_TRUE(game.Shows(Localize::Get(E_Localize::PresetSaveComplete)));
  // The restart follows the message without a wait, so a preset that was still being written would
  // be lost.
  game.Restart();
  // The rows on the screen count from 0 and the stored presets from 1, so preset[1] is number 2.
  EXPECT_TRUE(App::Repository()->Preset()->Get(2));
}

TEST(HeroSelection, OfFastTapsTheLastWins) {
  HeroGame game;
  game.Tap("player");
  auto cells = game.Find("list")->GetAllBelow<CharacterIconView>(false);
  // Five choices start with no wait between them, so later ones overtake figures that are still
  // loading. The last click, on index 2, has to win.
  for (size_t index : {1, 3, 0, 3, 2}) cells[index]->Button()->Click();
  game.Wait(0.2);
  EXPECT_EQ(game.TextOf("title"), "Mirabel");

  // A view builds no figure that it shows already.
  auto picture = game.Find("picture")->Get<HeroPictureView>();
  const Handle<Node> figure = picture->Character3DView()->Character();
  ASSERT_TRUE(figure);
  // A figure left over from an overtaken choice would stand here as a second child.
  EXPECT_EQ(figure->Parent()->Children().size(), 1);
  // Hero 31 is the one already shown, so the handle must still point to the same figure
  // afterwards.
  game.Await(picture->ShowAsync(DataCharacterHero::CreateHeroForIcon(31)));
  EXPECT_EQ(picture->Character3DView()->Character(), figure);
}

TEST(HeroSelection, ItsLevelsRiseWithTheFightBehindTheWindow) {
  HeroGame game;
  game.Tap("player");
  game.Model()->LevelUp();
  game.Wait(0.1);
  // Read after the wait, so levels won in the fight meanwhile are counted too. Both cells are
  // compared with this one number because the heroes share their level, unlike their growth.
  const int32_t level = game.Model()->Level();
  EXPECT_EQ(game.TextOf("heroLevel"), CharacterSelectPopup::LevelLine(*game.Model()));
  for (auto cell : {"list/hero[0]/level", "list/hero[1]/level"}) EXPECT_EQ(game.TextOf(cell), std::to_string(level));
}

TEST(HeroSelection, ABoughtHeroFightsOnWithTheHitPointsThatWereLeft) {
  HeroGame game;
  game.SetGems(1000);
  game.Battle().EnemyManager()->StopLogic();
  game.Tap("player");
  game.Tap("list/hero[1]");
  game.DoubleTap("buy");
  EXPECT_TRUE(game.Shows("Heroes fight one at a time. Each has a growth level of their own."));
  game.OnField()->SetInvincibilityMode(true);
  // Enemies stand still and the hero cannot be hurt, so a quarter of the hit points stays until
  // the purchase. A newcomer with full health would have a rate of 1; the limit of 0.6 leaves room
  // above 0.25.
  game.OnField()->Status()->SetHp(game.OnField()->Status()->GetHpInfo().MaxHp / 4);
  game.TapAndGo("pay");
  game.WaitUntil([&] { return game.OnField()->DataHero()->HeroId() == 21; }, 5);
  EXPECT_LT(game.OnField()->Status()->GetHpInfo().Rate, 0.6f);
  game.Wait(1);
  constexpr int32_t offer = 5001;
  EXPECT_EQ(game.User()->Gem(), 1000 - ShopMaster::Get(offer)->price_value);
  game.Restart();
  EXPECT_TRUE(New<UserCharacterUseCase>()->IsExistCharacter(21));
}

TEST(HeroSelection, ALookCostsOnceAndOutlastsARestartUntilItIsCancelled) {
  HeroGame game(Starts::LateBattle);
  const int32_t own = game.Model()->HeroId(), other = own == 21 ? 31 : 21;
  const std::string cell = other == 21 ? "list/hero[1]" : "list/hero[2]";
  game.SetGems(3500);
  for (auto& name : std::vector<std::string>{"player", cell, "look", "yes"}) game.Tap(name);
  // The look costs 3000 of the 3500 gems.
  EXPECT_EQ(game.User()->Gem(), 500);
  EXPECT_FALSE(game.Shows("look"));
  EXPECT_TRUE(game.Shows("ownLook"));

  game.Restart();
  // The constructor skipped the stories before the restart, and more taps follow, so it is done
  // again.
  Starts::SkipStory(game);
  EXPECT_EQ(game.Model()->HeroId(), own);
  // A look changes only the current hero id; the hero's own id stays as it was.
  EXPECT_EQ(game.Model()->CurrentHeroId(), other);
  for (auto& name : std::vector<std::string>{"player", cell, "ownLook", "yes"}) game.Tap(name);
  EXPECT_EQ(game.OnField()->DataHero()->Prefab(), HeroMaster::Get(own)->Prefab);
  EXPECT_TRUE(game.Shows("look"));
}

TEST(HeroGrowth, EachTapBuysALevelAtItsPriceThoughTheWindowClosesAtOnce) {
  TestGame game;
  auto hero = PlaySession::CurrentHero();
  const DataPayGroup prices(hero->DataCharacter()->Master()->GrowPayGroupId);
  const int32_t crest = prices.GetLevel(1)->PayItems().First()->ItemId();
  auto window = game.Open<CharacterDetailPopup>(hero);
  game.Tap("up");
  // With nothing to pay, the tap brings a message and no level.
  game.Tap("ok");
  EXPECT_EQ(hero->GrowLevel(), 0);

  HeroGame::SetHeld(crest, 1000);
  int64_t paid = 0;
  for (int32_t level = 1; level <= 8; ++level) {
    game.Tap("up");
    paid += prices.GetLevel(level)->PayItems().First()->Count();
    // Checked before the wait, so level and payment have to be booked with the tap itself. With
    // prices of 10 and 12, the second round expects 978 of the 1000.
    EXPECT_EQ(hero->GrowLevel(), level);
    EXPECT_EQ(HeroGame::Held(crest), 1000 - paid);
    EXPECT_TRUE(game.TextOf("growLevel").contains(Format("{0}/", level)));
    game.Wait(0.1);
  }
  game.Tap("close");
  EXPECT_TRUE(game.Await(window.Answer));
  game.Wait(3);
  EXPECT_FALSE(game.Shows("holdings"));
}

TEST(HeroGrowth, AHeldButtonGoesOnWhileItCanBePaid) {
  TestGame game;
  auto hero = PlaySession::CurrentHero();
  const DataPayGroup prices(hero->DataCharacter()->Master()->GrowPayGroupId);
  // The purse covers three levels. Five seconds of holding leave time for more, so it is the money
  // that ends it, and without a message.
  for (auto& item : prices.GetPayItems(0, 2)) HeroGame::SetHeld(item->ItemId(), item->Count());
  game.Open<CharacterDetailPopup>(hero);
  game.Hold("up", 5);
  EXPECT_EQ(hero->GrowLevel(), 3);
  EXPECT_FALSE(game.Shows("ok"));
}

TEST(HeroGrowth, ALevelBringsAtOnceWhatTheWindowHasTold) {
  TestGame game{{.Start = Starts::FirstWorldPlayer}};
  auto hero = PlaySession::CurrentHero();
  for (auto& item : New<DataPayGroup>(hero->DataCharacter()->Master()->GrowPayGroupId)->GetLevel(60)->PayItems())
    HeroGame::SetHeld(item->ItemId(), 100000);
  game.Open<CharacterDetailPopup>(hero);
  const std::string told = game.TextOf("now");
  const int64_t before = hero->DataCharacter()->PlainHp();
  game.Tap("up");
  game.Wait(1);
  const int64_t gain = hero->DataCharacter()->PlainHp() - before;
  EXPECT_GT(gain, 0);
  // The gain is written with group separators, so 1234 has to appear as +1,234 at the end of the
  // text read before the purchase.
  EXPECT_TRUE(told.ends_with(Format("+{0:N0}", gain))) << told << " but " << gain;
  EXPECT_FALSE(told.contains("+0"));
}

TEST(HeroWindows, AllCloseByTheBackKey) {
  TestGame game{{.Start = Starts::FirstWorldPlayer}};
  auto closes = [&](auto window) {
    game.Wait(0.5);
    game.Back();
    game.Wait(0.5);
    // The answer is done only when the window has closed, so each window is gone before the next
    // one opens.
    return window.Answer.IsDone();
  };
  EXPECT_TRUE(closes(game.Open<CharacterSelectPopup>()));
  EXPECT_TRUE(closes(game.Open<CharacterDetailPopup>(PlaySession::CurrentHero())));
  EXPECT_TRUE(closes(game.Open<PetSelectPopup>(0)));
  EXPECT_TRUE(closes(game.Open<VarkelUpgradePopup>()));
  EXPECT_TRUE(closes(game.Open<AscendPopup>(1, 1)));
  EXPECT_TRUE(closes(game.Open<AscendStatusUpPopup>()));
}

/*
 * Works through the rune popup: wearing runes, buying the second slot, raising levels with flour
 * and selling one or many. The tests compare labels and messages with the hero's slots, the rune
 * repository and the flour held. Two runes of one kind can't be worn together, and a sale of many
 * has to leave at least one.
 */
#include "GearGame.h"
#include "base/App.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/equipment/rune/RunePrices.h"

namespace {
constexpr int32_t runeOfMight = 17101, runeOfLife = 17201;
constexpr int32_t runesong = 1517;  // two more levels for each rune

int32_t RuneCount() { return App::Repository()->Rune()->Count(); }
}  // namespace

TEST(EquipRunes, ASecondSlotIsBoughtAndRefusesASecondRuneOfAKind) {
  GearGame game;
  SampleGear::Give(runeOfMight, 2);
  const auto life = SampleGear::Give(runeOfLife, 1).First();
  game.Open<EquipRunePopup>(0);
  EXPECT_FALSE(game.Shows("list/worn")) << "the uid of a rune is no piece's";
  game.Tap("equip");
  ASSERT_TRUE(game.Hero()->GetEquipRune(0));

  const int32_t gems = game.User()->Gem();
  // Adds exactly the price of the slot, so the gems must end where they began. A second purchase
  // through the double tap would show in the count.
  game.User()->AddGem(RunePrices::Slot(1), false);
  game.DoubleTap("slot2");
  game.Tap("yes");
  EXPECT_EQ(std::pair(game.User()->RuneUnlockCount(), game.User()->Gem()), std::pair(1, gems));

  // The first rune of might is worn by now, so this tries the second one and is refused for its
  // kind. The rune of life then fits.
  game.Tap("equip");  // into the new slot
  game.Says(E_Localize::RuneChangeFailByGroupId);
  game.Pick({1});
  game.Tap("equip");
  EXPECT_EQ(game.Hero()->GetEquipRune(1)->Uid(), life->Uid());
  EXPECT_EQ(EquipRunePopup::SlotForTheNext(), 0) << "when all are full";
  game.Tap("remove");
  EXPECT_FALSE(game.Hero()->GetEquipRune(1));
  EXPECT_EQ(EquipRunePopup::SlotForTheNext(), 1) << "which would replace the first one else";
}

TEST(EquipRunes, AWornRuneKeepsItsColourHoweverFewGemsThereAre) {
  GearGame game;
  game.Hero()->ChangeRune(0, SampleGear::Give(runeOfLife, 1).First());
  Purse::SetGems(0);
  game.Open<EquipRunePopup>(0);
  EXPECT_FALSE(game.Find("slot1")->Get<Button>()->IsGrey()) << "as if it were for sale";
}

TEST(EquipRunes, LevelsCostFlourWhichASaleReturns) {
  GearGame game;
  const auto runes = SampleGear::Give(runeOfMight, 2);
  const int32_t flour = RunePrices::FlourId(), price = RunePrices::LevelUp(*runes.First());
  game.Give(flour, price);
  game.Open<EquipRunePopup>(0);
  SampleGear::Wear(SampleGear::EpicSword)->DataEquip()->UpdateLevel(100, 0);
  game.Hero()->DataCharacter()->UpdateEquip();
  game.Hero()->DataCharacter()->AddSelectRandomAbility(DataCharacterAbility::Create(runesong));
  const auto attack = game.Hero()->DataCharacter()->Atk();
  game.Tap("equip");
  // The two lent levels are shown apart and never become the rune's own: after the upgrade the
  // label reads 2+2, while the worn rune's level is 2.
  EXPECT_EQ(game.TextOf("levels"), "Lv.1+<color=Gain>2</color>/10");
  for (const char* control : {"up", "yes"}) game.Tap(control);
  EXPECT_EQ(game.TextOf("levels"), "Lv.2+<color=Gain>2</color>/10");
  EXPECT_GT(game.Hero()->DataCharacter()->Atk(), attack);
  EXPECT_EQ(game.Hero()->GetEquipRune(0)->Level(), 2);
  EXPECT_EQ(game.Held(flour), 0);
  game.Tap("up");
  game.SaysThatItLacks(flour, E_Localize::NotEnoughRuneFlour);
  EXPECT_FALSE(game.Shows("ok"));

  for (const char* control : {"remove", "sell", "yes"}) game.Tap(control);
  game.Restart();  // while the reward shows
  EXPECT_EQ(RuneCount(), 1);
  // A rune brings 10 flour, plus what was spent on its levels, here one price in full. The two
  // unraised runes sold in the next test bring 20.
  EXPECT_EQ(game.Held(flour), 10 + price);
}

TEST(EquipRunes, SellingManySparesTheLockedAndTheLast) {
  GearGame game;
  SampleGear::Give(runeOfMight, 3);
  game.Open<EquipRunePopup>(0);
  game.Tap("many");
  game.Pick({0, 1, 2});
  for (const char* control : {"sellAll", "yes"}) game.Tap(control);
  game.Says(E_Localize::RuneSellErrorCount);

  // The refusal has to keep the three picks. Protecting the rune then takes it out of them, so the
  // next try sells two and leaves the locked one.
  ASSERT_TRUE(game.Shows("list/cell[2]/checked"));
  game.Tap("protect");
  EXPECT_FALSE(game.Shows("list/cell[2]/checked"));
  for (const char* control : {"sellAll", "yes"}) game.Tap(control);
  game.DismissReward();
  ASSERT_EQ(RuneCount(), 1);
  EXPECT_EQ(App::Repository()->Rune()->GetAll().First()->IsLock, 1);
  EXPECT_EQ(game.Held(RunePrices::FlourId()), 20);
}

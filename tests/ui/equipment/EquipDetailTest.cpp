/*
 * Drives the equipment detail window, and in one test two piece pickers, and compares what they
 * show with what the hero, the user and the store hold. Pieces that a test raises or rerolls in
 * code are written back through UserEquipUseCase before the window opens on them. Controls are
 * found by node name, so renaming a node breaks tests here. Several assertions only secure a
 * premise, such as an empty slot or a scrolled list, without which the later checks would pass for
 * the wrong reason.
 */
#include "GearGame.h"
#include "base/App.h"
#include "battle/view/overlay/ScreenArea.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/preset/UserPresetRepository.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "ui/equipment/AbilityView.h"
#include "ui/equipment/EquipListPopup.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/SelectEquipListPopup.h"

namespace {
// Sums the table entries from the first level up to, but not including, from + count. The entry of
// a level is the price of leaving it, so (1, 7) adds entries 1 to 7 and pays for the way from
// level 1 to 8.
int64_t PriceOfWeaponLevels(int32_t from, int32_t count) {
  const Ref<UnionLevelTableManager>& tables = App::LevelTable();
  const Ref<DataUnionLevelTable> prices = tables->GetEquip(E_EquipType::Weapon);
  int64_t sum = 0;
  for (int32_t level = from; level < from + count; ++level) sum += prices->GetLevel(level);
  return sum;
}
}  // namespace

TEST(EquipDetail, AHeldLevelUpStopsAtTheLastCoinAndAtTheRelease) {
  GearGame game;
  auto sword = SampleGear::Wear(SampleGear::EpicSword);
  const auto attack = game.Hero()->DataCharacter()->Atk();
  // One coin short of seven levels. Six can be paid, from 1 to 7, which leaves the price of level
  // 7 less one coin; the tap takes the first of them and the hold the other five.
  game.User()->UpdateCoin(PriceOfWeaponLevels(1, 7) - 1);
  game.OpenWeapons();

  game.Tap("up");
  EXPECT_EQ(game.Stored(sword)->Level, 2);
  game.Hold("up", 2);
  EXPECT_EQ(game.Stored(sword)->Level, 7);
  EXPECT_EQ(game.User()->Coin(), PriceOfWeaponLevels(7, 1) - 1);
  EXPECT_TRUE(game.Find("up")->Get<Button>()->IsGrey());
  EXPECT_GT(game.Hero()->DataCharacter()->Atk(), attack);

  const int64_t plenty = 50'000'000;
  game.User()->UpdateCoin(plenty);
  game.Hold("up", 2.5);
  EXPECT_NEAR(sword->Level(), 7 + 7, 1) << "an eye can follow, and stop it in time";
  // The hold has to speed up: the first pace, about 7 levels in 2.5 seconds, would give only 14 in
  // these five, while more than 18 are expected.
  game.Hold("up", 5);
  // Read right at the release and compared a second later, so that a level still bought after
  // letting go would show in the stored piece and in the coins.
  const int32_t atRelease = sword->Level();
  game.Wait(1);
  EXPECT_GT(atRelease, 14 + 18) << "who wants many needn't hold it for ever";
  EXPECT_EQ(game.Stored(sword)->Level, atRelease);
  EXPECT_EQ(game.User()->Coin(), plenty - PriceOfWeaponLevels(7, atRelease - 7));
}

TEST(EquipDetail, OnlyABoughtLevelIsCelebrated) {
  GearGame game;
  SampleGear::Wear(SampleGear::EpicSword);
  // One coin less than the first level costs, so holding the button buys nothing and no sparks may
  // appear. The second half adds that coin and expects them.
  game.User()->UpdateCoin(PriceOfWeaponLevels(1, 1) - 1);
  game.OpenWeapons();
  game.Hold("up", 0.6);
  EXPECT_FALSE(game.Shows("sparks/sparks"));

  game.User()->UpdateCoin(PriceOfWeaponLevels(1, 1));
  game.Hold("up", 0.6);
  EXPECT_TRUE(game.Shows("sparks/sparks"));
}

TEST(EquipDetail, AStaffIsJudgedByItsSkillAttack) {
  constexpr int32_t commonStaff = 11106;
  GearGame game;
  const auto staff = SampleGear::Wear(commonStaff)->DataEquip();
  ASSERT_GT(staff->AtkSkill(), staff->Atk());
  game.OpenWeapons();
  EXPECT_EQ(game.TextOf("worn/stat/value"), Format("{0:N0}", staff->AtkSkill()));
}

TEST(EquipDetail, ExactlyThePiecesThatMakeTheHeroStrongerAreMarked) {
  constexpr int32_t fineSword = 11201, epicStaff = 11406, epicHelmet = 12401, epicNecklace = 16401;
  struct Case {
    int32_t Piece, Levels;
    bool IsStronger;
  };
  GearGame game;
  SampleGear::Wear(SampleGear::EpicSword);
  for (int32_t piece : {epicHelmet, epicNecklace}) SampleGear::Wear(piece);  // a staff strikes with their skill attack
  std::map<uint32_t, Case> cases;
  // Each row gives a spare, the levels added to it and whether it should beat the worn epic sword,
  // which has none added. The fine sword stands here twice: it loses as it is and wins with 40
  // levels.
  for (const Case& spare : {Case{SampleGear::EpicSword, 5, true},
                            {SampleGear::EpicBow, 5, true},
                            {fineSword, 0, false},
                            {fineSword, 40, true},
                            {epicStaff, 0, true},
                            {SampleGear::CommonSword, 5, false}}) {
    const auto piece = SampleGear::Give(spare.Piece, 1).First();
    for (int level = 0; level < spare.Levels; ++level) piece->LevelUp();
    New<UserEquipUseCase>()->Update(piece);
    // Keyed by uid, because two rows share the id 11201 and the list needn't keep the order of
    // this table.
    cases[piece->Uid()] = spare;
  }

  game.OpenWeapons();
  for (auto& cell : game.Find("list")->Get<EquipListView>()->Views()) {
    // A listed piece that isn't in the table gets a zeroed entry from the map, so it is expected
    // to carry no mark.
    const auto& [piece, levels, isStronger] = cases[cell->Entry()->Uid()];
    EXPECT_EQ(cell->GetNode().Find("better")->IsSelfActive(), isStronger) << piece << " +" << levels;
  }
  EXPECT_TRUE(game.Shows(Localize::Get("EquipBetterSpare")));

  game.User()->UpdateCoin(1'000'000'000);
  // Ends at the first moment without a mark, or after 20 seconds of holding, so a mark that never
  // goes away fails the check below instead of looping for ever.
  for (int seconds = 0; seconds < 20 && game.Shows("better"); ++seconds) game.Hold("up", 1);
  EXPECT_FALSE(game.Shows("better") || game.Shows(Localize::Get("EquipBetterSpare")))
      << "nothing beats the worn piece once it has levels";
}

TEST(EquipDetail, APieceOfTheSameKindAndLevelMayBeTheStrongerByItsEffects) {
  constexpr int32_t fineRing = 15201, attackSpeed = 1035;
  GearGame game;
  const auto effect = New<UserEquipSkill>();
  effect->SkillId = attackSpeed;
  const auto rings = SampleGear::Give(fineRing, 3);
  for (auto& ring : rings) {
    // Only the last ring gets the effect, while the others get an empty list. Kind and level are
    // equal, so the effect alone can decide which one is marked.
    ring->RerollSubSkill(ring == rings.Last() ? List{effect} : List<Ref<UserEquipSkill>>());
    New<UserEquipUseCase>()->Update(ring);
  }
  game.Hero()->SetEquip(E_EquipSlot::Ring, rings.First());
  New<UserCharacterUseCase>()->Update(game.Hero());

  game.Open<EquipDetailPopup>(E_EquipSlot::Ring);
  for (auto& cell : game.Find("list")->Get<EquipListView>()->Views())
    EXPECT_EQ(cell->GetNode().Find("better")->IsSelfActive(), cell->Entry()->Uid() == rings.Last()->Uid());
  // Tapping the mark beside the worn ring has to select the better one, since equip follows with
  // no pick from the list in between.
  for (const char* control : {"ofWorn/better", "equip"}) game.Tap(control);
  EXPECT_EQ(game.Hero()->GetEquip(E_EquipSlot::Ring)->Uid(), rings.Last()->Uid());
  EXPECT_FALSE(game.Shows("ofWorn/better"));
}

TEST(EquipDetail, LevelsThatTheHeroLendsToItsWeaponShowOnNoSpareOne) {
  constexpr int32_t fineRing = 15201, moreWeaponLevels = 1503;
  GearGame game;
  const auto effect = New<UserEquipSkill>();
  effect->SkillId = moreWeaponLevels;
  const auto ring = SampleGear::Give(fineRing, 1).First();
  ring->RerollSubSkill(List{effect});
  New<UserEquipUseCase>()->Update(ring);
  game.Hero()->SetEquip(E_EquipSlot::Ring, ring);
  SampleGear::Wear(SampleGear::CommonSword);
  // Makes sure that the ring really lends levels to the worn weapon. If it lent none, the spares
  // would stand at level 1 in any case and the loop below would prove nothing.
  ASSERT_GT(game.Weapon()->DataEquip()->AddLevel(), 0);

  SampleGear::Give(SampleGear::EpicSword, 3);
  game.OpenWeapons();
  for (auto& spare : game.Find("list")->Get<EquipListView>()->DataList())
    EXPECT_EQ(spare->Data()->DataEquip()->Level(), 1);
}

TEST(EquipDetail, AFindOfALowerLevelShowsWhatItWouldBringAtThatOfTheWornPiece) {
  GearGame game;
  SampleGear::Wear(SampleGear::CommonSword);
  SampleGear::Give(SampleGear::EpicSword, 1);
  game.OpenWeapons();
  game.Pick({0});
  EXPECT_TRUE(game.TextOf("gain/value").contains("+")) << game.TextOf("gain/value");
  EXPECT_FALSE(game.Shows("raised")) << "both have the same level";

  game.Back();
  // The worn sword is now thirty levels ahead. The find is a loss as it stands, hence the minus,
  // but a gain once compared at the worn level, hence the plus in the second line.
  for (int levels = 0; levels < 30; ++levels) game.Weapon()->LevelUp();
  New<UserEquipUseCase>()->Update(game.Weapon());
  game.OpenWeapons();
  EXPECT_FALSE(game.Shows("trial"));
  game.Pick({0});
  EXPECT_TRUE(game.TextOf("gain/value").contains("-")) << game.TextOf("gain/value");
  EXPECT_EQ(game.TextOf("raisedNote"), Format(Localize::Get("EquipAtWornLevel"), game.Weapon()->Level()));
  EXPECT_TRUE(game.TextOf("raisedGain/value").contains("+")) << game.TextOf("raisedGain/value");
}

TEST(EquipDetail, NoPieceChangesItsPlaceWhileTheWindowIsOpen) {
  GearGame game;
  SampleGear::Wear(SampleGear::EpicSword);
  for (int32_t piece : {SampleGear::CommonSword, 11201, 11301, 11206}) {
    // Each given spare is flagged as new. The pick below takes that flag from one of them while
    // the window is open, so a list that sorted by it again would shift.
    for (auto& spare : SampleGear::Give(piece, 1)) App::NewFlag()->AddEquip(spare->Uid());
  }
  const auto order = [&] {
    return game.Find("list")->Get<EquipListView>()->DataList().Select([](auto& entry) { return entry->Uid(); });
  };
  game.OpenWeapons();
  const auto before = order();
  const uint32_t worn = game.Weapon()->Uid();
  game.Pick({2});
  for (const char* control : {"equip", "boots", "weapon"}) game.Tap(control);
  EXPECT_EQ(game.Weapon()->Uid(), before[2]);
  // The piece taken off moves into the very place of the one put on, index 2, even after the visit
  // to another tab has filled the list anew.
  EXPECT_THAT(order().Items(), testing::ElementsAre(before[0], before[1], worn, before[3], before[4]));
}

TEST(EquipDetail, TheListStaysInItsPlaceWhateverPieceShows) {
  GearGame game;
  SampleGear::Wear(SampleGear::CommonSword);
  game.OpenWeapons();
  const auto place = game.Find("list")->Position();
  game.Back();
  SampleGear::Give(SampleGear::EpicSword, 1);
  SampleGear::Wear(SampleGear::EpicBoots);
  game.OpenWeapons();
  game.Pick({0});
  EXPECT_EQ(game.Find("list")->Position(), place) << "of a piece with more effects";
  game.Tap("boots");
  EXPECT_EQ(game.Find("list")->Position(), place) << "of another slot";
}

TEST(EquipDetail, NothingIsUpgradedWherePiecesAreEquippedOrSold) {
  GearGame game;
  SampleGear::Give(SampleGear::CommonSword, 1);
  game.OpenWeapons();
  // Measured while the worn piece shows, before the pick. Neither button of a spare may lie there,
  // or a finger still tapping for levels would equip or sell.
  const Rect upgrade = ScreenArea::Of(*game.Find("up"));
  game.Pick({0});
  for (const char* other : {"equip", "sell"})
    EXPECT_FALSE(ScreenArea::Overlap(upgrade, ScreenArea::Of(*game.Find(other)))) << other;
}

TEST(EquipDetail, TheTabsStayInTheirPlaceWhereNothingIsWorn) {
  GearGame game;
  game.OpenWeapons();
  const auto place = game.Find("ring")->Position();
  game.Tap("ring");
  ASSERT_FALSE(game.Shows("up"));
  EXPECT_EQ(game.Find("ring")->Position(), place);
}

TEST(EquipDetail, ANewPieceLosesItsMarkAtTheFirstLook) {
  GearGame game;
  for (auto& sword : SampleGear::Give(SampleGear::CommonSword, 2)) App::NewFlag()->AddEquip(sword->Uid());
  game.OpenWeapons();
  auto cells = game.Find("list")->Get<EquipListView>()->Views();
  auto isMarked = [&](int cell) { return cells.at(cell)->GetNode().Find("new")->IsSelfActive(); };
  game.Pick({1});
  EXPECT_TRUE(isMarked(0));
  EXPECT_FALSE(isMarked(1));
}

TEST(EquipDetail, APieceShowsItsOwnEffectsAlsoWhileThoseOfANewOneStillFlash) {
  GearGame game;
  App::NewFlag()->AddEquip(SampleGear::Give(SampleGear::EpicBow, 1).First()->Uid());
  const auto own = SampleGear::Give(SampleGear::CommonSword, 1).First()->DataEquip()->AbilitySkills();
  game.OpenWeapons();
  // Goes from the new bow straight on to the sword, so the bow's effects are still flashing when
  // the rows are read 0.2 seconds later.
  game.Pick({0, 1});
  game.Wait(0.2);
  auto rows = game.Find("rows")->GetAllBelow<AbilityViewItemAbility>();
  // Inactive rows are dropped before counting. The size is then asserted because the loop uses the
  // same index for both lists.
  std::erase_if(rows, [](auto& row) { return !row->GetNode().IsActive(); });
  ASSERT_EQ(rows.size(), own.size());
  for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i]->Ability()->DescResult(), own[i]->DescResult());
}

TEST(EquipDetail, ActionsHitTheSelectedPieceAfterItsCellHasGoneToAnother) {
  GearGame game;
  const auto before = game.Weapon();
  SampleGear::Give(SampleGear::CommonSword, 80);
  const auto bow = SampleGear::Give(SampleGear::EpicBow, 1).First();
  game.OpenWeapons();
  game.Pick({0});
  for (int i = 0; i < 6; ++i) game.Scroll("list", 200);
  // Confirms that the bow no longer has a cell of its own. From here on the actions can reach it
  // only through the selection, and not through whatever piece its old cell shows.
  ASSERT_FALSE(game.Find("list")->Get<EquipListView>()->GetItem(bow));

  game.Tap("protect");
  EXPECT_EQ(game.Stored(bow)->IsLock, 1);
  game.Tap("sell");
  game.Says(E_Localize::CantSellLockEquip);
  game.Tap("equip");
  EXPECT_EQ(game.Weapon()->Uid(), bow->Uid());
  EXPECT_EQ(game.Find("list")->Get<EquipListView>()->DataList().First()->Uid(), before->Uid());
}

TEST(EquipDetail, ASaleAsksTwiceForRubyLevelsAndPaysOnce) {
  GearGame game;
  const auto bow = SampleGear::Give(SampleGear::EpicBow, 1).First();
  // Fifteen rubies make the refund land on a half: three tenths of 15 are 4.5, which becomes 4,
  // where rounding up would give 5. A sale paid twice would give 8.
  game.SpendRubies(bow, 15);
  const int64_t coins = game.User()->Coin(), rubies = game.User()->Ruby();
  game.OpenWeapons();
  game.Pick({0});

  // The first yes only leads to a second question, about the rubies. Answering that with no has to
  // leave the bow in the store.
  for (const char* control : {"sell", "yes", "no"}) game.Tap(control);
  EXPECT_TRUE(game.Stored(bow));
  game.DoubleTap("sell");
  game.Tap("yes");
  game.DoubleTap("yes");
  game.DismissReward();
  game.Restart();
  EXPECT_FALSE(game.Stored(bow));
  EXPECT_GT(game.User()->Coin(), coins);
  EXPECT_EQ(game.User()->Ruby(), rubies + 4);  // 4.5, to the even side
}

TEST(EquipDetail, WhoSellsTheLastPiecesOfALongListStaysThere) {
  GearGame game;
  SampleGear::Give(SampleGear::CommonSword, 80);
  game.OpenWeapons();
  for (int i = 0; i < 6; ++i) game.Scroll("list", 200);
  game.Pick({8});
  const auto list = game.Find("list")->Get<ScrollView>();
  const float place = list->Offset().y;
  // The list has to be well scrolled down, or staying in place after the sale couldn't be told
  // from jumping to the top. The same list object is then reused for the helmets, which start at
  // offset 0.
  ASSERT_GT(place, 400);

  for (const char* control : {"sell", "yes"}) game.Tap(control);
  game.DismissReward();
  EXPECT_NEAR(list->Offset().y, place, 10);
  game.Tap("helmet");
  EXPECT_EQ(list->Offset().y, 0);
}

TEST(EquipDetail, ASignTellsOfEffectsBelowTheirWindow) {
  GearGame game;
  game.OpenWeapons();
  EXPECT_FALSE(game.Shows("below"));
  game.Back();
  SampleGear::Wear(SampleGear::EpicBow);
  game.OpenWeapons();
  EXPECT_TRUE(game.Shows("below"));
  for (int i = 0; i < 3; ++i) game.Scroll("rows", 100);
  EXPECT_FALSE(game.Shows("below"));
  SampleGear::Wear(SampleGear::EpicBoots);
  for (const char* tab : {"boots", "weapon"}) game.Tap(tab);
  EXPECT_TRUE(game.Shows("below")) << "another piece shows its main effect, the first";
}

TEST(EquipDetail, AnEmptySlotTakesASparePiece) {
  GearGame game;
  ASSERT_TRUE(game.Hero()->IsSlotEmpty(E_EquipType::Ring));
  const auto ring = SampleGear::Give(15101, 1).First();
  // Pays for a level if the second of the two taps on equip reaches the upgrade button. Without
  // coins the ring would stay at level 1 whatever that tap hit.
  game.User()->UpdateCoin(1'000'000);
  game.OpenWeapons();
  for (const char* control : {"necklace", "ring"}) game.Tap(control);
  game.DoubleTap("equip");
  const auto worn = game.Hero()->GetEquip(E_EquipSlot::Ring);
  EXPECT_EQ(worn->Uid(), ring->Uid());
  EXPECT_EQ(worn->Level(), 1) << "the second tap wasn't meant for what has taken the button's place";
  game.Tap("up");
  EXPECT_EQ(worn->Level(), 2);
}

TEST(EquipPickers, TheyAnswerOnlyAFreeOrConfirmedPiece) {
  GearGame game;
  const auto swords = SampleGear::Give(SampleGear::CommonSword, 3);
  // The second list holds uids that can't be chosen. Picking the first sword therefore gives no
  // answer, and the popup waits for the third.
  auto owned = game.Open<EquipListPopup>(swords, List<uint32_t>{swords[0]->Uid()});
  game.Pick({0, 2});
  EXPECT_EQ(game.Await(owned.Answer), swords[2]);

  const List<Ref<DataEquip>> offers{DataEquip::Create(SampleGear::EpicSword, 1),
                                    DataEquip::Create(SampleGear::EpicBow, 1)};
  auto offered = game.Open<SelectEquipListPopup>(offers, "Title", "Tip");
  // A no returns to the offers with nothing answered, so another one can be picked and taken; the
  // answer is the offer that got the yes.
  for (const char* control : {"list/cell[0]", "take", "no", "list/cell[1]", "take", "yes"}) game.Tap(control);
  EXPECT_EQ(game.Await(offered.Answer), offers[1]);
}

TEST(EquipDetail, APresetKnowsOfItsLossAlsoWhenTheNextDropTakesTheUid) {
  GearGame game;
  const auto bow = SampleGear::Give(SampleGear::EpicBow, 1).First();
  auto preset = New<UserPresetEntity>();
  preset->Character = game.Hero()->Uid();
  preset->Equips = {bow->Uid()};
  App::Repository()->Preset()->Set(preset);
  auto presets = New<UserPresetUseCase>();
  ASSERT_TRUE(presets->CheckValid(0, false));

  game.OpenWeapons();
  game.Pick({0});
  for (const char* control : {"sell", "yes"}) game.Tap(control);
  game.DismissReward();
  // The ring gets the uid that the sold bow had. A preset that only looked for the uid would find
  // a piece and count as valid, so the loss has to be noted at the sale or seen by the kind of
  // piece.
  ASSERT_EQ(SampleGear::Give(15101, 1).First()->Uid(), bow->Uid());
  EXPECT_FALSE(presets->CheckValid(0, true));
  game.Wait(0.5);
  game.Says(E_Localize::PresetLoadErrorByEquip);
}

TEST(EquipDetail, NothingIsSharedBeforeTheChatIsOpen) {
  GearGame game;
  game.OpenWeapons();
  game.Tap("share");
  EXPECT_TRUE(game.Shows("Clear stage 2-5 to unlock this."));
}

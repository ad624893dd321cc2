/*
 * Drives the skill windows as a player would, by tapping elements found under path names, and then
 * checks the stored skills, the attack slots and the skills on the field. The SkillTab tests run
 * inside a started battle, so a change in a window can be followed to the fighting hero. The
 * SkillDetail and SkillChoice tests open one popup alone and read the answer it gives. State is
 * read anew for each check through small helpers, since windows and battles come and go in
 * between.
 */
#include "app/flow/BattleGame.h"
#include "app/flow/NextBattle.h"
#include "base/App.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "domain/TestRows.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "master/define/SkillEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "tools/driver/Driver.h"
#include "ui/skill/DamageMeterPopup.h"
#include "ui/skill/SelectSkillListPopup.h"
#include "ui/skill/SkillDetailPopup.h"
#include "ui/skill/SkillListView.h"

namespace {

constexpr int32_t sharpEdge = 101, quickHands = 103, bladeStorm = 104, burningStrikes = 105;

// Each call makes its own use case, yet cards added through one are seen by the next, so the
// skills themselves outlive the object.
Ref<UserMainSkillUseCase> StoredSkills() { return New<UserMainSkillUseCase>(); }

/// Null where the hero on the field doesn't have it.
Ref<DataHeroSkill> FieldSkill(int32_t key) {
  for (auto& skill : BattleGame::Hero()->HeroSkillManager()->Skills()) {
    // The group id is the skill's key times 1000, so bladeStorm (104) is found as 104000.
    if (skill->ConvertRandomAbilityIdGroup() == key * 1000) return skill;
  }
  return nullptr;
}

// In slot order, with 0 for an emptied slot. Skills stored beyond the open slots are listed too.
std::vector<int32_t> AttackSlots() { return BattleGame::User().GetEquipMainSkills(E_MainSkillSlot::Attack).Items(); }

void OpenSkillTab(Driver& game) {
  Starts::SkipStory(game);
  game.Tap("skillTab");
  game.Wait(0.5);
}

/// Those that can be learned come first.
void TapListed(Driver& game, int32_t key) {
  int32_t place = 0;
  // Looked up anew for each place. The key has to be in the list of the tab that is open, as only
  // a match ends the search.
  auto cell = [&] { return game.Find(Format("skills/skill[{0}]", place))->Get<SkillListViewItemChild>(); };
  while (cell()->Data()->Id() != key) ++place;
  game.Tap(Format("skills/skill[{0}]", place));
}

// The price is for reaching the given level, not for leaving it: going from 1 to 2 costs the entry
// for 2.
Ref<DataItem> PriceOfLevel(const UserMainSkillModel& skill, int32_t level) {
  return New<DataPayGroup>(skill.Master()->LevelUpTable)->GetLevel(level)->PayItems().First();
}

}  // namespace

TEST(SkillTab, ALearnedSkillTakesTheSlotOfAnotherAlsoOnTheField) {
  BattleGame game(Starts::FirstWorldBattle);
  StoredSkills()->Add(burningStrikes, 3);
  OpenSkillTab(game);
  ASSERT_EQ(AttackSlots(), (std::vector{quickHands, bladeStorm}));
  ASSERT_TRUE(FieldSkill(bladeStorm));

  TapListed(game, burningStrikes);
  // Opening the skill is enough to learn it, and that uses up the three cards.
  EXPECT_EQ(StoredSkills()->GetModel(burningStrikes)->Level(), 1);
  EXPECT_EQ(StoredSkills()->GetModel(burningStrikes)->CardCount(), 0);
  game.Tap("equip");
  // Going back before a slot is chosen gives up the equipping, so both slots stay as they were.
  game.Back();
  EXPECT_EQ(AttackSlots(), (std::vector{quickHands, bladeStorm}));

  TapListed(game, burningStrikes);
  game.Tap("equip");
  game.Tap("slots/slot[1]/skill");
  EXPECT_EQ(AttackSlots(), (std::vector{quickHands, burningStrikes}));
  EXPECT_TRUE(FieldSkill(burningStrikes));
  EXPECT_FALSE(FieldSkill(bladeStorm));

  game.Tap("slots/slot[0]/skill");
  game.Tap("unequip");
  // The restart shows that the emptied slot 0 was saved and not just changed in memory.
  game.Restart();
  EXPECT_EQ(AttackSlots(), (std::vector{0, burningStrikes}));
}

TEST(SkillTab, AWindowThatWasLeftOpenServesTheNextBattle) {
  BattleGame game(Starts::FirstWorldBattle);
  StoredSkills()->Add(burningStrikes, 3);
  OpenSkillTab(game);
  // This window belongs to the first battle, but its button is tapped only after the next one has
  // begun and must change the hero of that one.
  game.Tap("slots/slot[0]/skill");
  GoToNextBattle(game);
  game.Tap("unequip");
  EXPECT_EQ(AttackSlots(), (std::vector{0, bladeStorm}));
  EXPECT_FALSE(FieldSkill(quickHands));

  OpenSkillTab(game);
  TapListed(game, burningStrikes);
  GoToNextBattle(game);
  game.Tap("equip");
  game.Tap("slots/slot[0]/skill");
  EXPECT_EQ(AttackSlots(), (std::vector{burningStrikes, bladeStorm}));
  EXPECT_TRUE(FieldSkill(burningStrikes));
}

TEST(SkillTab, GrowthReachesTheFieldAtOnceButOnlyForEquippedSkills) {
  BattleGame game(Starts::FirstWorldBattle);
  StoredSkills()->Add(burningStrikes, 100);
  New<UserItemUseCase>()->Add(PriceOfLevel(*StoredSkills()->GetModel(bladeStorm), 6)->ItemId(), 1000);
  OpenSkillTab(game);

  auto castValue = [] {
    return BattleGame::Battle().ActiveSkills()->Skills().Select([](auto& cast) { return cast->SkillValue(); }).Items();
  };
  const auto before = castValue();
  game.Tap("activeTab");
  game.Tap("slots/slot[0]/skill");
  game.Tap("up");
  game.Back();
  // Vectors compare element by element, so the first value that differs decides: {120, 80} is
  // greater than {100, 80}.
  EXPECT_GT(castValue(), before);

  game.Tap("attackTab");
  TapListed(game, burningStrikes);
  game.Tap("awakening");
  game.Tap("awakening");
  // The first step back closes what the awakening put on top, the second leaves the skill's own
  // window.
  game.Back();
  game.Back();
  EXPECT_EQ(StoredSkills()->GetModel(burningStrikes)->AwakenLevel(), 2);
  EXPECT_FALSE(FieldSkill(burningStrikes));
}

TEST(SkillTab, ASkillBeyondTheOpenSlotsGivesNothingUntilItIsPutIntoOne) {
  BattleGame game(Starts::FirstWorldBattle);
  StoredSkills()->Add(burningStrikes, 100);
  // Only two slots count here, so the third skill is stored but must have no effect.
  BattleGame::User().SetEquipMainSkills(E_MainSkillSlot::Attack, {quickHands, bladeStorm, burningStrikes});
  OpenSkillTab(game);
  auto isInForce = [] {
    auto& hero = *PlaySession::CurrentHero()->DataCharacter();
    return bool(hero.DataMainSkills().Find([](auto& skill) { return skill->Id() == burningStrikes; }));
  };

  TapListed(game, burningStrikes);
  game.Tap("awakening");
  game.Tap("awakening");
  game.Back();
  EXPECT_FALSE(FieldSkill(burningStrikes));
  EXPECT_FALSE(isInForce());
  game.Tap("equip");
  game.Tap("slots/slot[0]/skill");
  // The two skills trade places: burningStrikes moves from place 2 to 0 and quickHands goes to
  // place 2, where it no longer counts.
  EXPECT_EQ(AttackSlots(), (std::vector{burningStrikes, bladeStorm, quickHands}));
  EXPECT_TRUE(FieldSkill(burningStrikes));
  EXPECT_TRUE(isInForce());
  EXPECT_FALSE(FieldSkill(quickHands));
}

TEST(SkillTab, CardsMarkTheirKindUntilItIsLookedAt) {
  BattleGame game(Starts::FirstWorldBattle);
  OpenSkillTab(game);
  game.Tap("supportTab");
  EXPECT_FALSE(game.Shows("newAttack"));
  // Added while another tab is shown, because looking at the attack tab would clear the mark.
  StoredSkills()->Add(sharpEdge, 100);
  EXPECT_TRUE(game.Shows("newAttack"));
  game.Tap("attackTab");
  EXPECT_FALSE(game.Shows("newAttack"));

  TapListed(game, sharpEdge);  // and the cards that came while the tab was open aren't lost
  game.Tap("reset");
  game.Tap("yes");
  // The reset saves the skill again. Had the window kept a count from before the cards came, that
  // save would write them away.
  EXPECT_GE(StoredSkills()->GetModel(sharpEdge)->CardCount(), 100);
}

TEST(SkillTab, WhatNewCardsUnlockStandsBeforeWhatIsStillLocked) {
  BattleGame game(Starts::FirstWorldBattle);
  OpenSkillTab(game);
  auto cells = [&] { return game.Find("skills")->GetAllBelow<SkillListViewItemChild>(); };
  const int32_t last = cells().back()->Data()->Id();
  // The list is left and opened again so that it is put in order with the new cards counted.
  game.Tap("battleTab");
  game.Wait(0.5);
  StoredSkills()->Add(last, 3);
  OpenSkillTab(game);

  std::vector<bool> locked;
  for (auto& cell : cells()) locked.push_back(cell->Data()->Level() == 0 && !cell->Data()->CanAwakening());
  // False sorts before true, so {false, false, true} passes, while an unlocked skill after a
  // locked one fails.
  EXPECT_TRUE(std::ranges::is_sorted(locked));
}

TEST(SkillTab, CardsForAnAwakeningAreMarkedAllTheWayToItsButton) {
  BattleGame game(Starts::FirstWorldBattle);
  auto stored = StoredSkills();
  stored->Add(sharpEdge, 1000);
  auto skill = stored->GetModel(sharpEdge);
  if (skill->AwakenLevel() == 0) skill->Awakening();
  stored->Update(skill);
  OpenSkillTab(game);
  EXPECT_TRUE(game.Shows("skills/skill/new"));
  TapListed(game, sharpEdge);
  EXPECT_TRUE(game.Shows("owned/new"));
}

TEST(SkillDetail, LevelsArePaidUpToTheCapAndAResetGivesBackAllOfIt) {
  TestGame game;
  StoredSkills()->Add(sharpEdge, 1000);
  auto skill = StoredSkills()->GetModel(sharpEdge);
  // The first awakening is what learns the skill: it goes from level 0 to 1 and the awaken level
  // stays 0, so two more taps further down end at 2.
  skill->Awakening();
  // Puts the cap two raises above level 1, within reach of a few taps.
  skill->Master()->MaxLevel = 3;
  auto items = New<UserItemUseCase>();
  const auto second = PriceOfLevel(*skill, 2), third = PriceOfLevel(*skill, 3);
  auto window = game.Open<SkillDetailPopup>(skill);
  EXPECT_FALSE(game.Shows("reset"));

  // Nothing is there to pay with, so the tap brings up a message and the level stays.
  game.Tap("up");
  game.Tap("ok");
  EXPECT_EQ(skill->Level(), 1);
  items->Add(second->ItemId(), 500);
  game.Tap("up");
  game.DoubleTap("up");
  EXPECT_EQ(StoredSkills()->GetModel(sharpEdge)->Level(), 3);
  // Three taps were made for two levels, and only the prices of 2 and 3 may be gone. The sum works
  // because both levels are paid with the same item.
  EXPECT_EQ(items->GetHasCount(second), 500 - second->Count() - third->Count());

  game.Tap("awakening");
  game.Tap("awakening");
  game.Back();
  EXPECT_TRUE(game.Find("up")->Get<Button>()->IsInteractable());

  game.Tap("reset");
  game.Tap("no");
  EXPECT_EQ(skill->Level(), 3);
  game.DoubleTap("reset");
  game.DoubleTap("yes");
  game.Wait(8);  // what came back goes by itself
  // Exactly 500 again: the second tap of each double tap must not pay the refund twice. The
  // awakenings are kept.
  EXPECT_EQ(items->GetHasCount(second), 500);
  EXPECT_EQ(StoredSkills()->GetModel(sharpEdge)->Level(), 1);
  EXPECT_EQ(StoredSkills()->GetModel(sharpEdge)->AwakenLevel(), 2);

  game.Tap("equip");
  const auto answer = game.Await(window.Answer);
  EXPECT_TRUE(answer.IsUpdated);
  EXPECT_EQ(answer.Action, SkillDetailPopup::Wish::Equip);
}

TEST(SkillDetail, AHeldButtonGoesOnToTheLastBookAndItsReleaseIsNoTap) {
  TestGame game;
  StoredSkills()->Add(sharpEdge, 1000);
  auto skill = StoredSkills()->GetModel(sharpEdge);
  skill->Awakening();
  // Pays for levels 2 and 3 and nothing more, so the held button must stop at 3 for want of items.
  New<UserItemUseCase>()->Add(PriceOfLevel(*skill, 2)->ItemId(),
                              PriceOfLevel(*skill, 2)->Count() + PriceOfLevel(*skill, 3)->Count());
  game.Open<SkillDetailPopup>(skill);
  game.Hold("up", 3);
  EXPECT_EQ(StoredSkills()->GetModel(sharpEdge)->Level(), 3);
  // A tap without items would bring up the message with this button, so its absence shows that the
  // release didn't count as one.
  EXPECT_FALSE(game.Shows("ok")) << "who holds it sees it stop";
}

TEST(SkillDetail, WhatIsNotLearnedYetRisesByNoHeldButton) {
  TestGame game;
  StoredSkills()->Add(sharpEdge, 1000);
  auto skill = StoredSkills()->GetModel(sharpEdge);
  // Cards and items are plentiful, so only the missing first awakening can keep the level at 0.
  New<UserItemUseCase>()->Add(PriceOfLevel(*skill, 2)->ItemId(), 5000);
  game.Open<SkillDetailPopup>(skill);
  game.Hold("up", 3);
  EXPECT_EQ(StoredSkills()->GetModel(sharpEdge)->Level(), 0);
}

TEST(SkillChoice, AnswersTheLastMarkedSkillOnlyAfterAYes) {
  TestGame game;
  auto window = game.Open<SelectSkillListPopup>(UserMainSkillUseCase::DataOf(StoredSkills()->GetAll(true)), "", "");
  game.Wait(1);
  game.Tap("skills/skill[0]");
  game.Tap("skills/skill[2]");
  // A second mark would be found here; tapping another skill moves the one mark instead.
  EXPECT_FALSE(game.Shows("skills/selected[1]"));
  game.Tap("info");
  EXPECT_FALSE(game.Shows("up"));
  game.Back();
  game.Tap("confirm");
  game.Tap("no");
  EXPECT_FALSE(window.Answer.IsDone());
  game.Tap("confirm");
  game.Tap("yes");
  EXPECT_EQ(game.Await(window.Answer)->Id(), quickHands);
}

TEST(DamageMeter, RanksTheSourcesAgainstTheStrongest) {
  struct Case {
    DamageMeterPopup::Damages Dealt;
    std::vector<std::pair<std::string, float>> Rows;
  };
  TestGame game;
  // Shares are taken of the strongest listed source: 500 of 1000 gives 0.5. The 700 of 99999 gets
  // no row. When all damage is 0, the shares must be 0 and not the result of 0 / 0.
  for (auto& [dealt, rows] : {Case{{{0, 500}, {bladeStorm, 1000}, {99999, 700}, {burningStrikes, 250}},
                                   {{"1000", 1}, {"500", 0.5f}, {"250", 0.25f}}},
                              Case{{{0, 0}, {bladeStorm, 0}}, {{"0", 0}, {"0", 0}}}}) {
    game.Open<DamageMeterPopup>(nullptr, nullptr, dealt, false);
    for (int row = 0; auto& [damage, share] : rows) {
      EXPECT_EQ(game.TextOf(Format("damage[{0}]", row)), damage);
      // The row moves on here, so a check that needs the same row has to come before this one.
      EXPECT_EQ(game.Find(Format("bar[{0}]", row++))->Get<Slider>()->Value(), share);
    }
    game.Back();
  }
}

TEST(DamageMeter, StartsAnewOnTheIdleStage) {
  BattleGame game(Starts::FirstWorldBattle);
  game.PassTutorial();
  auto weaponDamage = [] { return BattleGame::Hero()->GetDamageMeterList().front().second; };
  // Some damage has to be dealt first, or the 0 after the reset would prove nothing.
  game.DismissUntil([&] { return weaponDamage() > 0; });
  // With time stopped no further hit lands, so the text shown can be compared with the meter and
  // the reset value stays 0.
  Time::SetScale(0);
  game.Tap("more");
  game.Wait(0.5);
  game.Tap("damage");
  EXPECT_EQ(game.TextOf("byWeapon/damage"), std::to_string(weaponDamage()));
  game.Tap("reset");
  game.Tap("yes");
  EXPECT_EQ(weaponDamage(), 0);
  EXPECT_FALSE(App::Popup()->IsPopup());
}

/*
 * Plays the windows that grade up, reroll, renew, transfer and ruby-upgrade equipment, by tapping
 * named controls in a running game and comparing texts, purse and gear with what is expected. A
 * typical test hands out sample pieces and runes, opens a window for a target, picks materials
 * from its list and confirms. Results are read through Stored where they must have reached the
 * repository, and through the model where the running session is asked. Odds are set by editing
 * rows of the master tables in place, before the tap that rolls them.
 */
#include <map>
#include <set>

#include "GearGame.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "engine/ui/widgets/Button.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/Const.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/item/EquipMaster.h"
#include "master/text/Localize.h"
#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"
#include "ui/equipment/upgrade/EquipRubyUpgradePopup.h"

namespace {
constexpr int32_t legendRune = 8, transferRune = 11, renewalRune = 15, resetScroll = 1101;

// Enough for several upgrades in a row, so that a test can read the price off what is left: 990
// runes afterwards mean that 10 were spent.
void MakeRich() {
  GearGame::User()->UpdateCoin(50'000'000);
  GearGame::Give(legendRune, 1000);
}

// A value of 1000 shows as 100% and 0 as 0%. Each row of the group gets the same value, so the
// chance does not depend on the level that is tried, and it stays until it is set again.
void SetRubyChances(int32_t thousandths) {
  for (auto& row : SimpleLevelTableMaster::GetList()) {
    if (row->GroupKey == 7777) row->Value = thousandths;
  }
}
}  // namespace

TEST(EquipUpgrade, AGradeUpSparesLockedPiecesAndReplacesAWornMaterialInOneSave) {
  GearGame game;
  const auto worn = SampleGear::Wear(SampleGear::EpicBow);
  const auto bows = SampleGear::Give(SampleGear::EpicBow, 4);
  const auto target = SampleGear::Give(SampleGear::EpicSword, 1).First();
  game.Lock(bows.Last());
  // This bow is used up as a material below. Of the 100 rubies spent on it 30 come back, as the
  // last check expects.
  game.SpendRubies(bows.First(), 100);
  const int32_t pieces = game.PieceCount(), rubies = game.User()->Ruby();
  game.OpenFor<EquipGradeUpPopup>(target);

  // Five bows fill the list. Cell 0 is the locked one, as its refusal shows, cell 4 the worn one,
  // and cells 1 to 3 are the loose ones.
  game.Pick({0});
  game.Says(E_Localize::CantSelectLockEquip);
  EXPECT_TRUE(game.Shows("list/cell[4]/worn"));
  EXPECT_FALSE(game.Shows("list/cell[3]/worn"));
  // The attempt that lacks runes keeps these picks, so the later tap on "up" needs no new ones.
  game.Pick({1, 2, 3, 4});
  game.Tap("up");
  game.SaysThatItLacks(legendRune, E_Localize::NotEnoughMaterial);
  MakeRich();
  // A double tap must still make one upgrade: the checks after the restart allow for four pieces
  // and 10 runes.
  game.DoubleTap("up");
  game.Tap("yes");
  // The target takes the place of the worn bow that it consumes, so the hero is not left without a
  // weapon.
  EXPECT_EQ(game.Weapon()->Uid(), target->Uid());

  // Starting anew this early shows that pieces, runes, rubies and the weapon slot are saved with
  // the answer and do not wait for the result to be shown.
  game.Restart();  // before the animation has ended
  EXPECT_EQ(game.PieceCount(), pieces - 4);
  EXPECT_TRUE(game.Stored(bows.Last()));
  EXPECT_FALSE(game.Stored(worn));
  EXPECT_EQ(game.Weapon()->Uid(), target->Uid());
  EXPECT_EQ(game.Weapon()->DataEquip()->Grade(), 5);
  EXPECT_EQ(game.Held(legendRune), 990);
  EXPECT_EQ(game.User()->Ruby(), rubies + 30);
}

TEST(EquipUpgrade, ARerollKeepsLockedSkillsAndCostsNothingWhereItCannotBeDone) {
  GearGame game;
  MakeRich();
  SampleGear::Give(SampleGear::EpicBow, 2);
  const auto target = SampleGear::Wear(SampleGear::EpicSword, 2);
  const auto kept = target->DataEquip()->OverSkills()[0], rolled = target->DataEquip()->OverSkills()[1];
  // With both over skills locked there is nothing left to roll, so the window refuses at "up" and
  // asks no question.
  kept->SetLock(true);
  rolled->SetLock(true);
  game.OpenFor<EquipGradeUpPopup>(target);
  game.Pick({0});
  game.Tap("up");
  game.Says(E_Localize::SkillRerollErrorByLock);

  rolled->SetLock(false);
  for (const char* control : {"up", "yes"}) game.Tap(control);
  game.DismissResult();
  const auto skills = game.Stored(target)->OverSkills;
  ASSERT_EQ(skills.Count(), 2);
  // The lock is compared along with id and value, since a skill that lost its lock here would be
  // rolled away by the next reroll.
  EXPECT_EQ(std::tuple(skills[0]->SkillId, skills[0]->SkillValue, skills[0]->IsLock),
            std::tuple(kept->ToUserEquipSkill()->SkillId, kept->ToUserEquipSkill()->SkillValue, 1));

  const int32_t pieces = game.PieceCount();
  // Three skills make the reroll fail after it has been confirmed. None of the copies is locked,
  // hence the additional "yes". The failure must cost neither the bow nor runes: 990 are still
  // held, the 10 of the first reroll being the sole expense.
  target->RerollOverSkill({skills[1], skills[1], skills[1]});  // more than its grade allows
  game.Pick({0});
  for (const char* control : {"up", "yes", "yes"}) game.Tap(control);
  game.Says(E_Localize::SYSTEM_ERROR_UNKNOWN);
  EXPECT_EQ(game.PieceCount(), pieces);
  EXPECT_EQ(game.Held(legendRune), 990);
}

TEST(EquipUpgrade, MythicAddsASkillAndAbyssTakesOneOfTheMaterials) {
  GearGame game;
  MakeRich();
  // Four bows for each of the two upgrades, since the helper below picks cells 0 to 3 both times.
  SampleGear::Give(SampleGear::EpicBow, 4, 1);
  const auto source = SampleGear::Give(SampleGear::EpicBow, 4, 2).First();
  const auto target = SampleGear::Wear(SampleGear::EpicSword, 1);
  auto upgrade = [&] {
    game.Pick({0, 1, 2, 3});
    for (const char* control : {"up", "yes"}) game.Tap(control);
    game.DismissResult();
  };

  auto mythic = game.OpenFor<EquipGradeUpMythicPopup>(target);
  upgrade();
  EXPECT_TRUE(game.Await(mythic.Answer, 2));
  EXPECT_EQ(game.Stored(target)->OverSkills.Count(), 2);

  game.OpenFor<EquipGradeUpAbyssPopup>(target);
  upgrade();
  EXPECT_EQ(game.Stored(target)->OverGrade, 3);
  // The test holds its own reference to the source, so the main skill can still be read from it
  // after the upgrade has taken its materials.
  EXPECT_EQ(game.Stored(target)->AbyssSkills.First()->SkillId, source->ToEntity()->MainSkills.First()->SkillId);
  // With the abyss skill in place, the open window has turned to rerolling it, which both its
  // button and its tip must say.
  EXPECT_EQ(game.TextOf("up"), Localize::Get(E_Localize::AbyssRerollButton));
  EXPECT_EQ(game.TextOf("tip"), Localize::GetWithArgs(E_Localize::ShortTipAbyssReroll,
                                                      target->DataEquip()->AbyssSkills().First()->DescResult()));
  // The two upgrades take 130 runes together, which leaves 870.
  EXPECT_EQ(game.Held(legendRune), 1000 - 30 - 100);
}

TEST(EquipUpgrade, EachSlotHasMainEffectsToChooseFromOnceTheyCanBeMoved) {
  TestGame game;
  // Sets drop duplicates, so a type whose pieces all start with the same effect counts as 1 and
  // fails, however many pieces it has.
  std::map<std::string, std::set<int32_t>> effects;
  for (auto& row : EquipMaster::GetList()) {
    if (row->Grade == 4 && row->HideForSelect == 0) effects[row->EquipType].insert(row->StartEquipSkill1);
  }
  // Guards the loop below, which would silently pass over a type that has no fitting row.
  EXPECT_EQ(effects.size(), size_t(E_EquipSlot::MaxSlot));
  for (auto& [type, ofType] : effects) EXPECT_GT(ofType.size(), 1u) << type;

  auto stageThatOpens = [](const char* contents) {
    return ContentsControlMaster::GetList().Find([&](auto& row) { return row->Contents == contents; })->Param1;
  };
  EXPECT_GT(stageThatOpens("EquipChangeSkillSystem"),
            stageThatOpens("EquipMythic"));  // only mythic gear gives its effect
}

TEST(EquipUpgrade, HigherGradesCountAsSeenOnceTheyAreOpenAndExplained) {
  GearGame game;
  const auto target = SampleGear::Wear(SampleGear::EpicSword);
  std::vector<E_Contents> seen;
  const auto watch = App::Session()->OnLookAt().Subscribe([&](E_Contents contents) { seen.push_back(contents); });
  // Opens the window once, expects the given tip and returns what that opening alone has reported,
  // as the list is emptied first. Open is used because OpenFor would close the tip unread.
  auto look = [&](E_Localize explained) {
    seen.clear();
    game.Open<EquipGradeUpPopup>(target);
    game.Says(explained);
    game.Tap("close");
    return seen;
  };
  using enum E_Contents;
  EXPECT_EQ(look(E_Localize::EquipGradeUpPopupTip), (std::vector{EquipLegend}));
  // This opens both higher grades at once, yet the next opening explains mythic and reports two
  // contents, and the one after explains abyss and reports three. A grade must not count as seen
  // before its tip has been shown.
  game.User()->Saved().BestRecordWorld = 9;
  EXPECT_EQ(look(E_Localize::EquipGradeUpMythicTip), (std::vector{EquipLegend, EquipMythic}));
  EXPECT_EQ(look(E_Localize::EquipGradeUpAbyssTip), (std::vector{EquipLegend, EquipMythic, EquipAbyss}));
}

TEST(EquipUpgrade, ARenewalRollsAsManySubSkillsForItsRunes) {
  GearGame game;
  SampleGear::Give(SampleGear::EpicBow, 3);
  const auto target = SampleGear::Wear(SampleGear::EpicSword);
  // Pairs id and value from the repository, so the same skill with another value also counts as a
  // new roll.
  auto rolls = [&] {
    return game.Stored(target)
        ->Skills.Select([](auto& skill) { return std::pair(skill->SkillId, skill->SkillValue); })
        .Items();
  };
  const auto before = rolls();
  // The price is 10 runes, so 9 are refused. The refusal takes nothing and keeps the picks: 9 + 2
  // - 10 leaves the 1 that is checked at the end.
  game.Give(renewalRune, 9);
  auto window = game.OpenFor<EquipRenewalPopup>(target);
  game.Pick({0, 1, 2});
  game.Tap("up");
  game.SaysThatItLacks(renewalRune, E_Localize::NotEnoughRenewalRune);

  game.Give(renewalRune, 2);
  for (const char* control : {"up", "yes"}) game.Tap(control);
  game.DismissResult();
  EXPECT_TRUE(game.Await(window.Answer, 2));
  EXPECT_EQ(rolls().size(), before.size());
  EXPECT_NE(rolls(), before);
  EXPECT_EQ(game.Held(renewalRune), 1);
}

TEST(EquipUpgrade, NoDrawnSkillChangesWhatAnotherOfThePieceChanges) {
  constexpr int32_t tripleFire = 1510, flamethrower = 1515;
  GearGame game;
  // Raises the odds of both skills, so that a draw which failed to exclude them would most likely
  // bring one and push the count below from 1 to 2.
  for (auto& row : EquipSkillTableMaster::GetList()) {
    if (row->TargetId == tripleFire || row->TargetId == flamethrower) row->Prob = 1'000'000;
  }
  MakeRich();
  game.Give(renewalRune, 11);
  SampleGear::Give(SampleGear::EpicBow, 7);
  const auto target = SampleGear::Wear(SampleGear::EpicSword);
  // Counts either skill over the whole piece, whether it sits among the sub skills or the over
  // skills. Each comparison adds 0 or 1.
  auto fires = [&] {
    int32_t count = 0;
    for (auto& ability : target->DataEquip()->AbilitySkills())
      count += ability->EquipSkillId() == tripleFire || ability->EquipSkillId() == flamethrower;
    return count;
  };
  auto work = [&](std::initializer_list<int32_t> materials) {
    game.Pick(materials);
    for (const char* control : {"up", "yes"}) game.Tap(control);
    game.DismissResult();
  };
  // The sub skill is already one of the pair, so the over skill that the grade up draws must be
  // something else.
  target->RerollSubSkill({DataCharacterAbility::Create(tripleFire)->ToUserEquipSkill()});
  game.OpenFor<EquipGradeUpPopup>(target);
  work({0, 1, 2, 3});
  EXPECT_EQ(target->DataEquip()->OverSkills().Count(), 1);
  EXPECT_EQ(fires(), 1);

  // Now the other way round: the over skill stays, and the renewal has to draw sub skills that
  // respect it.
  target->RerollOverSkill({DataCharacterAbility::Create(flamethrower)->ToUserEquipSkill()});
  game.OpenFor<EquipRenewalPopup>(target);
  work({0, 1, 2});
  EXPECT_EQ(fires(), 1);

  // The over skills now hold both of the pair, and the reroll replaces them together. The draw
  // must therefore heed what it has itself just drawn: one of the two may come again, but not
  // both.
  target->MythicGradeUp(DataCharacterAbility::Create(tripleFire)->ToUserEquipSkill());
  SampleGear::Give(SampleGear::EpicBow, 1);
  // Open and not OpenFor, because this window's tip was closed at the first grade up.
  game.Open<EquipGradeUpPopup>(target);
  game.Pick({0});
  for (const char* control : {"up", "yes", "yes"}) game.Tap(control);  // the first asks whether to lock none
  game.DismissResult();
  EXPECT_EQ(fires(), 1);
}

TEST(EquipUpgrade, ASkillMovesOntoAMainPlaceOnlyAndCanBeTakenBack) {
  GearGame game;
  game.Give(transferRune, 2);
  const auto source = SampleGear::Give(SampleGear::EpicBow, 1, 2).First();
  const auto target = SampleGear::Wear(SampleGear::EpicSword, 3);
  auto mainSkill = [&] { return game.Weapon()->DataEquip()->MainSkills().First()->ToUserEquipSkill()->SkillId; };
  const int32_t own = mainSkill();
  game.OpenFor<EquipChangeSkillPopup>(target);
  game.Pick({0});
  game.Tap("incoming/main");
  EXPECT_FALSE(game.Shows("outgoing/main[1]"));  // the abyss skill has no place that another could take
  // An incoming skill alone is not enough. The button stays dead until a place for it has been
  // chosen too.
  EXPECT_FALSE(game.Find("up")->Get<Button>()->IsInteractable());

  for (const char* control : {"outgoing/main[0]", "up", "yes"}) game.Tap(control);
  game.DismissResult();
  EXPECT_EQ(mainSkill(), source->ToEntity()->MainSkills.First()->SkillId);
  EXPECT_FALSE(game.Stored(source));
  EXPECT_EQ(game.Held(transferRune), 0);

  // Both transfer runes are gone by now, so taking the skill back needs none. The empty
  // ChangeSkills shows that the move itself was removed and not covered by a second one.
  game.Open<EquipChangeSkillPopup>(target);
  for (const char* control : {"reset", "yes"}) game.Tap(control);
  EXPECT_EQ(mainSkill(), own);
  EXPECT_TRUE(game.Stored(target)->ChangeSkills.empty());
}

TEST(EquipUpgrade, RubyAttemptsRollTheOddsThatShow) {
  GearGame game;
  const auto sword = SampleGear::Wear(SampleGear::EpicSword);
  game.User()->AddRuby(100000);
  // Two sure attempts lead to levels 1 and 2. The third, at 0%, drops the piece from 2 to 0 and
  // still takes its rubies.
  for (auto [chance, shown, level] :
       {std::tuple(1000, "Success 100%", 1), {1000, "Success 100%", 2}, {0, "<color=Alert>Success 0%</color>", 0}}) {
    SetRubyChances(chance);
    auto window = game.Open<EquipRubyUpgradePopup>(sword);
    EXPECT_EQ(game.TextOf("odds"), shown);
    // The cost is read off the button before the tap, so the test holds whatever a level costs.
    const int32_t left = game.User()->Ruby() - std::stoi(game.TextOf("up/cost"));
    game.Tap("up");
    // Leaves without waiting for the result to be shown. The attempt must count all the same.
    game.Back();
    EXPECT_TRUE(game.Await(window.Answer, 2));
    EXPECT_EQ(game.Stored(sword)->OverLevel, level);
    EXPECT_EQ(game.User()->Ruby(), left);
  }
}

TEST(EquipUpgrade, BootsShowTheSpeedThatRubyLevelsAdd) {
  GearGame game;
  const auto boots = SampleGear::Give(SampleGear::EpicBoots, 1).First();
  const int32_t plain = boots->DataEquip()->MoveSpeed();
  // One call brings one level however many rubies it books, so twenty levels take twenty calls.
  for (int32_t level = 1; level <= 20; ++level) game.SpendRubies(boots, 1);
  game.Open<EquipRubyUpgradePopup>(boots);
  EXPECT_EQ(game.TextOf("subBonus/now"), Format("+{0}", boots->DataEquip()->MoveSpeed() - plain));
}

TEST(EquipUpgrade, ARubyLevelBringsWhatItsWindowHasPromised) {
  GearGame game;
  SetRubyChances(1000);
  game.User()->AddRuby(1000);
  using Stat = int64_t (*)(const DataEquip&);
  // Plain function pointers let one table hold these readers. The casts are needed because a
  // lambda converts only to a pointer with its own return type.
  constexpr Stat attack = [](const DataEquip& piece) { return int64_t(piece.Atk()); },
                 skill = [](const DataEquip& piece) { return int64_t(piece.AtkSkill()); },
                 health = [](const DataEquip& piece) { return piece.Hp(); };
  constexpr int32_t aboveCap = 450;  // which falls where the ascension's upgrades are taken back
  for (auto [id, stat, level] : {std::tuple{11401, attack, 1},
                                 {11406, skill, 1},
                                 {12401, skill, 1},
                                 {13401, health, 1},
                                 {11401, attack, aboveCap}}) {
    SCOPED_TRACE(Format("{0} of level {1}", id, level));
    const auto given = SampleGear::Give(id, 1).First();
    // The level goes into the stored entity before the model is made from it, so that the window
    // and the check both work from the new level.
    game.Stored(given)->Level = level;
    const auto piece = New<UserEquipUseCase>()->GetModel(given->Uid());
    auto window = game.Open<EquipRubyUpgradePopup>(piece);
    // Read before the tap, then expected twice: from the piece itself, with its thousands grouped
    // as in 1,234, and as the window's present value.
    const std::string promised = game.TextOf("stat/next");
    game.Tap("up");
    EXPECT_EQ(promised, Format("{0:N0}", stat(*piece->DataEquip())));
    EXPECT_EQ(game.TextOf("stat/now"), promised);
    game.Back();
    game.Await(window.Answer, 2);
  }
}

TEST(EquipUpgrade, ARubyResetReturnsAllThatWasSpentOnceItIsPaid) {
  GearGame game;
  const auto sword = SampleGear::Wear(SampleGear::EpicSword);
  // All 70 must come back from a reset, unlike the 30 of 100 that a consumed piece returns in the
  // first test.
  game.SpendRubies(sword, 70);
  game.Give(resetScroll, 1);
  // An empty purse makes the attempt below fail, and it leaves the 70 rubies at the end as nothing
  // but the refund.
  game.User()->RemoveRuby(game.User()->Ruby());
  game.Open<EquipRubyUpgradePopup>(sword);
  game.Tap("up");
  game.Says(E_Localize::SYSTEM_ERROR_NOT_ENOUGH_RUBY);
  // The first way to pay takes gems and is refused at once for lack of them, with the level
  // untouched. The second takes the scroll and asks first.
  for (const char* control : {"reset", "pay[0]"}) game.Tap(control);
  game.SaysThatItLacks(Const::ITEM_ID_GEM, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_GEM);
  EXPECT_EQ(sword->OverLevel(), 1);
  for (const char* control : {"reset", "pay[1]"}) game.Tap(control);
  game.Wait(0.5);
  game.Tap("yes");
  game.DismissReward();
  EXPECT_EQ(game.Stored(sword)->OverLevel, 0);
  EXPECT_EQ(game.User()->Ruby(), 70);
  EXPECT_EQ(game.Held(resetScroll), 0);
  EXPECT_FALSE(game.Shows("reset"));

  // The window is still open and must go on from level 0, paying with the refunded rubies.
  SetRubyChances(1000);
  game.Tap("up");
  EXPECT_EQ(sword->OverLevel(), 1);
}

TEST(EquipUpgrade, ARubyResetAsksBeforeItsWindowCanBeLeft) {
  GearGame game;
  const auto sword = SampleGear::Wear(SampleGear::EpicSword);
  game.SpendRubies(sword, 70);
  game.Give(resetScroll, 1);
  game.Open<EquipRubyUpgradePopup>(sword);
  for (const char* control : {"reset", "pay[1]"}) game.Tap(control);
  // Pressed at once, without the half second that the test above waits before it answers. It must
  // end the question and leave the window open, with its reset still on offer.
  game.Back();
  game.Wait(0.5);
  EXPECT_FALSE(game.Shows("yes"));
  EXPECT_TRUE(game.Shows("reset"));
}

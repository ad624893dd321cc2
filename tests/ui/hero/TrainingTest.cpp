/*
 * Tests buying levels and rolling traits, with the purse as the measure: each price is added up
 * separately and compared with what is left. A tap, a double tap and a held button go through the
 * same windows but have different rules for when to stop and whether to show a message. The trait
 * tests share a fixture that fills the purse, opens the window and can fix the grade of the next
 * rolls.
 */
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/ui/input/Pointer.h"
#include "master/define/E_Localize.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Screen.h"
#include "ui/ascension/AscendStatusUpPopup.h"
#include "ui/hero/HeroGame.h"
#include "ui/hero/VarkelUpgradePopup.h"

namespace {
constexpr int32_t heroPoints = 7, dice = 40;

struct Traits : testing::Test {
  TestGame game{{.Start = Starts::LatePlayer}};

  Traits() {
    for (auto slot : {"1", "2", "3"}) SetConfig(std::string("VarkelAbilitySlotLevel_") + slot, 1);
    PlaySession::CurrentUser()->SetAbilitySlot(3);
    HeroGame::SetHeld(dice, 100);
    game.Open<VarkelUpgradePopup>();
    game.Tap("traitTab");
  }
  static void RollOnly(int32_t grade) {
    for (auto& row : SimpleLevelTableMaster::GetList()) {
      // The wanted grade gets 1 and every other row of the group 0, so a roll can give nothing
      // else. The table keeps this until the next call.
      if (row->GroupKey == 101) row->Value = row->Level == grade;
    }
  }
  static std::vector<int32_t> Grades() {
    auto set = New<UserVarkelAbilityUseCase>()->GetModel(3);
    return set->Abilities().Select([](auto& trait) { return trait->Grade; }).Items();
  }
};
}  // namespace

TEST(Training, ATapBuysUpToTheCapAndAResetReturnsItOnce) {
  TestGame game;
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  HeroGame::SetGems(3000);
  game.Open<VarkelUpgradePopup>();
  EXPECT_FALSE(game.Shows("traitTab"));
  game.Tap("x100");
  game.Tap("list/row[0]/buy");
  game.Tap("ok");
  EXPECT_EQ(upgrades->GetTotalLevel(), 0);

  HeroGame::SetHeld(heroPoints, 1'000'000);  // found while the window is open
  // One tap asks for 100 levels but stops at the cap of 20, and the second tap finds nothing left
  // to buy.
  game.DoubleTap("list/row[0]/buy");
  int64_t price = 0;
  for (int32_t level = 1; level <= 20; ++level) price += DataVarkelUpgrade::GetPrice(level);
  EXPECT_EQ(game.TextOf("list/row[0]/level"), "Lv.20/20");
  EXPECT_EQ(HeroGame::Held(heroPoints), 1'000'000 - price);

  game.DoubleTap("reset");
  // A second reset would take another 1500 gems, so the 1500 left of 3000 show that it was paid
  // once.
  game.DoubleTap("yes");
  game.Restart();
  EXPECT_EQ(HeroGame::Held(heroPoints), 1'000'000);
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), 1500);
  EXPECT_EQ(New<UserVarkelUpgradeUseCase>()->GetTotalLevel(), 0);
}

TEST(Training, AHeldButtonGoesOnBuyingAndItsReleaseIsNoTap) {
  TestGame game;
  HeroGame::SetHeld(heroPoints, 100'000'000);
  game.Open<AscendStatusUpPopup>();
  game.Tap("x100");
  const auto level = [] { return New<UserAscendUpgradeUseCase>()->GetModelStatus(4)->Level(); };
  const int32_t before = level();
  game.Hold("list/row[3]/buy", 10);
  const int32_t bought = level() - before;
  EXPECT_GT(bought, 5000);
  // Each step buys 100 levels at once, so more than 5000 means over fifty steps in ten seconds.
  EXPECT_EQ(bought % 100, 0);
  int64_t price = 0;
  const auto status = New<UserAscendUpgradeUseCase>()->GetModelStatus(4);
  // The price belongs to the level being reached: from level 10, a purchase of 200 adds up levels
  // 11 to 210.
  for (int32_t of = before + 1; of <= before + bought; ++of) price += status->Data()->GetPrice(of);
  EXPECT_EQ(HeroGame::Held(heroPoints), 100'000'000 - price);

  HeroGame::SetHeld(heroPoints, 0);
  game.Hold("list/row[3]/buy", 2);
  EXPECT_EQ(level(), before + bought);
  EXPECT_FALSE(game.Shows("ok")) << "who holds it sees it stop";
}

TEST(Training, AFingerThatHasSlidOffAHeldButtonBuysNoMoreWhereItComesBack) {
  TestGame game;
  HeroGame::SetHeld(heroPoints, 100'000'000);
  game.Open<AscendStatusUpPopup>();
  const auto box = game.Sight().PixelsOf("list/row[3]/buy");
  const Vec2 button = (box->Min + box->Max()) * 0.5f;
  Pointer::Down(0, button);
  game.Wait(2);
  Pointer::Move(0, button - Vec2(0, 400));
  // Read once the finger is off the button. From here on nothing more may be paid, neither on its
  // return nor on the release.
  const int64_t points = HeroGame::Held(heroPoints);
  EXPECT_LT(points, 100'000'000);
  game.Wait(1);
  Pointer::Move(0, button);
  game.Wait(0.1);
  Pointer::Up(0, button);
  game.Wait(0.1);
  EXPECT_EQ(HeroGame::Held(heroPoints), points);
}

TEST(Training, ReachesEveryTraitSlot) {
  TestGame game;
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  // Goes round until a pass adds no level, since a line's maximum may rise with the others. Totals
  // of 0, 100 and 100 mean two passes; the -1 lets the first one run.
  for (int32_t before = -1; before < upgrades->GetTotalLevel();) {
    before = upgrades->GetTotalLevel();
    for (auto& line : upgrades->GetAll()) {
      line->Upgrade(line->Data()->MaxLevel() - line->Level());
      upgrades->Update(line);
    }
  }
  EXPECT_EQ(New<UserVarkelAbilityUseCase>()->GetUnlockAbilitySlot(), UserVarkelAbilityModel::SlotCount());
}

TEST_F(Traits, ALockedOneStaysAndRaisesThePrice) {
  RollOnly(1);
  game.Tap("roll");
  game.Tap("trait[1]");
  RollOnly(2);
  game.Tap("roll");
  // The middle trait was locked at grade 1 and keeps it while the others turn to 2. The first roll
  // cost one die, the one with a lock two.
  EXPECT_EQ(Grades(), (std::vector{2, 1, 2}));
  EXPECT_EQ(HeroGame::Held(dice), 100 - 1 - 2);

  for (auto name : {"trait[0]", "trait[2]", "roll"}) game.Tap(name);
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::ErrorVarkelAbilityAllLock)));
  EXPECT_EQ(HeroGame::Held(dice), 97);
}

TEST_F(Traits, AHeldButtonRollsOnUntilARareOneComes) {
  RollOnly(3);
  game.Hold("roll", 1);
  // The first roll already brings the rare grade, so holding on costs only one die.
  EXPECT_EQ(HeroGame::Held(dice), 99);
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::VarkelAbilityFastEndByRare)));
  for (auto name : {"ok", "roll", "no"}) game.Tap(name);
  EXPECT_EQ(HeroGame::Held(dice), 99);

  for (auto name : {"trainingTab", "traitTab", "traitTab", "rarePass"}) game.Tap(name);
  game.Hold("roll", 2.5);
  // With the pass, rare traits no longer stop the rolling. The count depends on timing, so 6 to 8
  // rolls are accepted.
  EXPECT_NEAR(double(99 - HeroGame::Held(dice)), 7, 1);
}

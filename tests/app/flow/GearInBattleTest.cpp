/*
 * Checks when a newly equipped weapon reaches the fighter: at once on the idle stage, but only
 * after the fight where a boss is being fought. Both tests equip the same bow through the detail
 * window and then compare the hands and the attack with what they noted before.
 */
#include "BattleGame.h"
#include "domain/TestRows.h"

#include "battle/character/CharacterWeaponAttacher.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/EquipEnums.h"
#include "master/stage/StageBattleMaster.h"
#include "tools/players/SampleGear.h"
#include "ui/equipment/EquipDetailPopup.h"

namespace {
/// By taps in the detail window; it is the best piece of the list.
void TakeUpAndLevelABow(BattleGame& game) {
  SampleGear::Give(SampleGear::EpicBow, 1);
  // The coins pay for the tap on "up", which brings the bow to level 2.
  game.User().UpdateCoin(1'000'000);
  game.Open<EquipDetailPopup>(E_EquipSlot::Weapon);
  for (const char* control : {"list/cell[0]", "equip", "up", "close"}) game.Tap(control);
  const auto bow = PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon);
  ASSERT_EQ(bow->EquipId(), SampleGear::EpicBow);
  ASSERT_EQ(bow->Level(), 2);
}

/// A bow hangs in the left hand alone, a sword in the right.
bool FighterHoldsABow() {
  const auto& hands = BattleGame::Hero()->WeaponAttacher();
  return hands->Weapon_Left() && !hands->Weapon();
}
}  // namespace

TEST(GearInBattle, OnTheIdleStageTheNewWeaponIsInTheHandAtOnce) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  const auto fighter = game.Hero();
  const auto attack = fighter->DataHero()->Atk();
  ASSERT_TRUE(fighter->WeaponAttacher()->Weapon());

  TakeUpAndLevelABow(game);
  // The same hero as before, so the weapon was changed in the hand and not by making a new
  // fighter.
  EXPECT_EQ(game.Hero(), fighter);
  EXPECT_TRUE(FighterHoldsABow());
  EXPECT_GT(fighter->DataHero()->Atk(), attack);
}

// Only a boss in the running scene leaves the menu to the player.
TEST(GearInBattle, ABossFightKeepsWhatItBeganWith) {
  BattleGame game(Starts::NewBattle);
  game.PassTutorial();
  SetConfig("MoveSameScene", 1);
  for (auto& stage : StageBattleMaster::GetList()) stage->StagePrefab = "GreenHollow";
  game.GoToBoss();
  // Keeps the fight from ending in a defeat while the windows are being tapped.
  game.Hero()->Status()->SetNoDieMode();
  const auto attack = game.Hero()->DataHero()->Atk();

  TakeUpAndLevelABow(game);
  // If the fight were over by now, the two checks below would say nothing about it.
  ASSERT_TRUE(game.IsOn(&DataWorld::IsBossStage));
  EXPECT_FALSE(FighterHoldsABow());
  EXPECT_EQ(game.Hero()->DataHero()->Atk(), attack);

  // The wait covers the rest of the fight; only the next idle stage puts the bow into the hand.
  game.DismissUntil([&] { return game.IsOn(&DataWorld::IsParkingStage); }, 240);
  EXPECT_TRUE(FighterHoldsABow());
  EXPECT_GT(game.Hero()->DataHero()->Atk(), attack);
}

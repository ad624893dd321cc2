#include "TestGame.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/ItemEnums.h"
#include "tools/players/SampleGear.h"
#include "ui/equipment/EquipDetailPopup.h"

TEST(EquipInBattle, TheFightingHeroTakesANewWeaponAndTheFusionTabOpens) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  auto clearTheScreen = [&] {
    for (int round = 0; round < 4; ++round) {
      game.Wait(0.5);
      App::Popup()->IsPopup() ? game.Back() : Starts::SkipStory(game);
    }
  };
  clearTheScreen();
  SampleGear::Give(SampleGear::EpicBow, 1);
  game.Open<EquipDetailPopup>(E_EquipSlot::Weapon);
  for (const char* control : {"list/cell[0]", "equip", "close"}) game.Tap(control);
  const auto fighter = BattleManager::Instance()->PlayerManager()->ControlHero();
  EXPECT_EQ(fighter->DataHero()->DataEquipWeapon()->WeaponType(), E_WeaponType::Bow);

  const int64_t fusions = PlaySession::CurrentUser()->FusionCount();
  clearTheScreen();
  game.Tap("fusionTab");
  game.Wait(1);
  for (const char* control : {"autoFill", "fuse"}) game.Tap(control);
  EXPECT_EQ(PlaySession::CurrentUser()->FusionCount(), fusions + 1);
}

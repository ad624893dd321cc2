/*
 * Checks that a choice made in the hero windows is already stored when the tap on it returns. A
 * helper loads the save and joins the chosen hero, the slots of the heroes and the trait sets into
 * one string, and the test compares that string before and after a tap. Only a difference is asked
 * for, so each choice has to change something that is not yet chosen.
 */
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/varkel/UserVarkelAbilityEntity.h"
#include "engine/data/Json.h"
#include "master/define/EquipEnums.h"
#include "tools/players/SampleGear.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/hero/HeroGame.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/hero/VarkelUpgradePopup.h"
#include "ui/hero/select/CharacterSelectPopup.h"

namespace {
/// What the player has chosen for the heroes, as the device would tell it after a kill.
std::string ChoicesOnDevice() {
  const auto save = RepositoryStoreLocal::Load();
  const auto& user = *save->UserData;
  std::string choices = Format("{0} {1} ", user.CurrentCharacterUid, user.CurrentAbSlot);
  for (auto& hero : save->Character) {
    for (auto& slots : {hero->Equips, hero->Pets, hero->Runes}) choices += Json::Write(slots);
  }
  return choices + Json::Write(save->VarkelAbility);
}
}  // namespace

TEST(HeroChoices, OutliveAKillRightBehindTheTap) {
  HeroGame game(Starts::LateBattle);
  for (auto slot : {"1", "2", "3"}) SetConfig(std::string("VarkelAbilitySlotLevel_") + slot, 1);
  HeroGame::SetHeld(40, 100);
  SampleGear::Give(SampleGear::EpicSword, 1);
  SampleGear::Give(17101, 1);
  const auto expectKept = [&](const char* choice) {
    const std::string before = ChoicesOnDevice();
    game.Tap(choice);
    EXPECT_NE(ChoicesOnDevice(), before) << choice;
  };

  game.Open<VarkelUpgradePopup>();
  for (const char* name : {"traitTab", "roll"}) game.Tap(name);
  for (const char* choice : {"trait[1]", "sets/2"}) expectKept(choice);
  game.Tap("close");
  game.Open<EquipDetailPopup>(E_EquipSlot::Weapon);
  // This only picks the sword for the next step, so it stays outside the check; the snapshot is
  // taken after it.
  game.Tap("list/cell[0]");
  expectKept("equip");
  game.Tap("close");
  game.Open<EquipRunePopup>(0);
  // The order counts: remove empties the rune slot, so the equip behind it has something to change
  // again.
  for (const char* choice : {"remove", "equip"}) expectKept(choice);
  game.Tap("close");
  for (const char* choice : {"remove", "change"}) {
    game.Open<PetSelectPopup>(0);
    expectKept(choice);
  }
  game.Open<CharacterSelectPopup>();
  game.Tap("list/hero[1]");
  expectKept("change");
}

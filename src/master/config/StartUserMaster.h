#pragma once
#include "framework/master/MasterBase.h"

/// The hero and the weapon of a save that has lost its hero: the row "Default". New players begin with
/// `content/Service/StartingSave.json`.
struct StartUserMaster : MasterBase<std::string, StartUserMaster> {
  std::string Key;
  int32_t Hero = 0;
  /// `EquipMaster` keys, worn from the start.
  int32_t Weapon = 0, Armor = 0, Helmet = 0, Boots = 0, Ring = 0, Necklace = 0;
  int32_t ActiveSkill1 = 0, ActiveSkill2 = 0, ActiveSkill3 = 0, ActiveSkill4 = 0, Coin = 0, Gem = 0;
  int32_t Ads = 0;
  FIELDS(Key, Hero, Weapon, Armor, Helmet, Boots, Ring, Necklace, ActiveSkill1, ActiveSkill2, ActiveSkill3,
         ActiveSkill4, Coin, Gem, Ads)
};

#pragma once
#include "framework/master/MasterBase.h"

/// What a new account of the test sign-in begins with; it reads the row "Default".
struct StartUserMaster : MasterBase<std::string, StartUserMaster> {
  std::string Key;   ///< Account template key; the test sign-in reads the row "Default"
  int32_t Hero = 0;  ///< Hero id of the starting hero
  int32_t Weapon = 0, Armor = 0, Helmet = 0, Boots = 0, Ring = 0, Necklace = 0;  ///< Equipment ids given and worn
  int32_t ActiveSkill1 = 0;
  int32_t ActiveSkill2 = 0;
  int32_t ActiveSkill3 = 0;
  int32_t ActiveSkill4 = 0;
  int32_t Coin = 0;
  int32_t Gem = 0;
  int32_t Ads = 0;
  FIELDS(Key, Hero, Weapon, Armor, Helmet, Boots, Ring, Necklace, ActiveSkill1, ActiveSkill2, ActiveSkill3,
         ActiveSkill4, Coin, Gem, Ads)
};

/*
 * Computes the rewards of a defence battle, by kills for a played one and as a share of the
 * maximum for a fast one.
 */
#include "domain/data/world/DataDefenceBattle.h"

#include "domain/data/character/DataCharacterExtension.h"
#include "engine/core/Numbers.h"
#include "engine/core/Vector.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/mode/DefenceBattleMaster.h"

int32_t DataDefenceBattle::GetReward(int32_t killCount) const {
  // With 10 to 110 kills for 5 to 25 rewards, 60 kills are halfway and give 15.
  float progress = InverseLerp(float(_master->RewardCheckMin), float(_master->RewardCheckMax), float(killCount));
  return RoundEven(Lerp(float(_master->RewardCountMin), float(_master->RewardCountMax), progress));
}

int32_t DataDefenceBattle::GetFastReward() const {
  // The rate is in thousandths: 500 of a maximum of 40 gives 20, whatever the kills.
  return PerMille(GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceFastRewardRate), _master->RewardCountMax);
}

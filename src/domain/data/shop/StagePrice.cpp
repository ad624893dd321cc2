/*
 * Multiplies a coin count by the stage's base coins and a configured rate in thousandths, in 64
 * bits at first so that the product doesn't overflow.
 */
#include "domain/data/shop/StagePrice.h"

#include "domain/data/world/DataWorld.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

int32_t StagePrice(int32_t world, int32_t stageIndex, int32_t count) {
  const int64_t coins = int64_t(DataWorld::GetBaseCoin(world, stageIndex)) * count;
  const float rate = float(GlobalConfigMaster::GetInt(E_GlobalConfig::PayCoinStageRate)) * 0.001f;
  // The integer division drops the last digit: 1239 becomes 1230.
  return RoundEven(float(coins) * rate) / 10 * 10;
}

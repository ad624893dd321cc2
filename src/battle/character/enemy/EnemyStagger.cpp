/*
 * Times how long a hit holds a monster and weakens the holds that follow. LengthOf has to be asked
 * before Begin, which raises the reduction for the next hit; Step then runs both clocks each
 * frame.
 */
#include "battle/character/enemy/EnemyStagger.h"

#include <algorithm>

#include "domain/data/character/DataCharacterExtension.h"
#include "master/config/GlobalConfigMaster.h"

// With a resistance of 200 and a reduction of 0.3, a stop of 1 second lasts 0.5. A sum of 1 or
// more leaves nothing.
float EnemyStagger::LengthOf(float stopTime, int32_t resist) const {
  return stopTime *
         (1 - std::clamp(DataCharacterExtension::ConvertIntToRate(resist) + _reduceStopByDamageRate, 0.0f, 1.0f));
}

void EnemyStagger::Begin(float length) {
  _isStoped = true;
  _stopDamageTargetTime = length;
  _curTimeForStopByDamage = 0;
  _untilReset = GlobalConfigMaster::GetFloat("ReduceDamageStopResetTime");
  float grown = _reduceStopByDamageRate + GlobalConfigMaster::GetFloat("ReduceDamageStopRate");
  _reduceStopByDamageRate = std::max(0.0f, std::min(grown, GlobalConfigMaster::GetFloat("MaxReduceDamageStopRate")));
}

bool EnemyStagger::Step(float seconds) {
  // This clock runs during the hold too, and each Begin winds it up again.
  if ((_untilReset -= seconds) < 0) _reduceStopByDamageRate = 0;
  if (!_isStoped) return false;
  _curTimeForStopByDamage += seconds;
  _isStoped = _curTimeForStopByDamage <= _stopDamageTargetTime;
  return !_isStoped;
}

/*
 * Adds up the team's scaled frame times: at a factor of 0.5, one second takes two, and at 0 the
 * wait doesn't end.
 */
#include "battle/root/BattleTime.h"

#include "engine/core/Waits.h"

Task<> ProjectUtil::DelayByBattleTime(E_Team team, float delayTime) {
  float passed = 0;
  do {
    co_await NextFrame();
    passed += BattleTime::GetDeltaTime(team);
  } while (passed < delayTime);
}

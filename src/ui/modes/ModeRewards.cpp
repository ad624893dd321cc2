/*
 * Applies rewards to the current player and hero through a new RewardUseCase.
 */
#include "ui/modes/ModeRewards.h"

#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"

void ModeRewards::Grant(const Rewards& rewards) {
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rewards);
}

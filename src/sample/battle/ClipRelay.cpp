/*
 * Passes a clip's call from the animated node to the receivers on the fighter's node and reports
 * whether at least one knew it.
 */
#include "sample/battle/ClipRelay.h"

#include "sample/battle/Fighter.h"

bool ClipRelay::CallByName(const AnimationEvent& event) {
  bool isKnown = false;
  for (auto& receiver : GetNode().GetAbove<Fighter>()->GetNode().GetAll<AnimationReceiver>()) {
    // No early exit: several components may answer to one name, as Hit does in MissileAttack and
    // HealingHands.
    if (receiver) isKnown |= receiver->CallByName(event);
  }
  return isKnown;
}

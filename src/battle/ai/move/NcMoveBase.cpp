/*
 * Counts a walking task's bumps into obstacles and ends the task at the set number, once its first
 * 0.2 seconds are over.
 */
#include "battle/ai/move/NcMoveBase.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "engine/core/Time.h"

void NcMoveBase::OnExecute() {
  if (IsStopByObstacle && StopByObstacle == 0) StopByObstacle = 1;
  _bumps = 0;
  Keep(Agent().CollisionEventHandler()->OnEnterCollision().Subscribe(
      [this](const Collision& contact) { OnContact(contact); }));
  // The flag outlasts a run, so a later run needs no new wait.
  if (!IsStopByObstacle || _checkStopByObstacle) return;
  Keep(EveryFrame().Subscribe([this, seconds = 0.0f]() mutable {
    seconds += TeamDelta();
    if (seconds > 0.2f) _checkStopByObstacle = true;
  }));
}

void NcMoveBase::OnStop() {
  Agent().Stop();
  Animation().SetMoveSpeed(1);
}

void NcMoveBase::OnContact(const Collision& contact) {
  if (_frameOfLastBump == Time::Frame() || !contact.Other) return;
  if (!BattleManager::Instance()->Util()->IsObstacle(*contact.Other)) return;
  ++_bumps;
  // Early bumps count without ending anything: with a limit of 1, the first bump after the wait
  // ends it.
  if (StopByObstacle > 0 && _bumps >= StopByObstacle && _checkStopByObstacle) return EndAction();
  OnCollisionObstacle(contact);
  _frameOfLastBump = Time::Frame();
}

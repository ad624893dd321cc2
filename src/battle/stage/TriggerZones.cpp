/*
 * Forwards trigger contacts to the zones' listeners, but only those of nodes tagged as the player.
 */
#include "battle/stage/TriggerZones.h"

#include "engine/core/Waits.h"
#include "master/define/SceneNames.h"

void GoPortal::Initialize() {
  _eventHandler->Activate();
  UnlockAsync().Forget();
  _listening = _eventHandler->OnEnterTrigger().Subscribe([this](Collider& other) {
    if (!_isLockForEnableTimming && other.GetNode().HasTag(Const::TAG_Player)) _subjectEnter.Send(other);
  });
}

// Contacts in the two frames after activation are dropped, which keeps out a hero who already
// stands in the portal.
Task<> GoPortal::UnlockAsync() {
  _isLockForEnableTimming = true;
  co_await NextFrame();
  co_await NextFrame();
  _isLockForEnableTimming = false;
}

void GoSanctuary::Initialize() {
  _eventHandler->Activate();
  _animator->SetTrigger("Show");
  _listening = _eventHandler->OnEnterTrigger().Subscribe([this](Collider& other) {
    if (other.GetNode().HasTag(Const::TAG_Player)) _subjectEnter.Send(other);
  });
}

void GoSanctuary::Hide() {
  // The handler is switched off without waiting for the animation, so a sinking zone reports
  // nobody.
  _animator->SetTrigger("Hide");
  _eventHandler->DeActivate();
}

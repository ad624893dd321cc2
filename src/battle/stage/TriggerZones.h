#pragma once
#include "battle/character/CollisionEventHandler.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Component.h"

/// A zone of a stage that tells when a hero of the player steps in. One who stands there when it appears doesn't count.
class GoPortal : public Component {
  Maybe<Animator> _animator;
  Handle<CollisionEventHandler> _eventHandler;
  FIELDS(_animator, _eventHandler)

public:
  void Initialize();
  void Hide() { _eventHandler->DeActivate(); }
  Observable<Collider&>& OnEnter() { return _subjectEnter; }

private:
  void Awake() override { Initialize(); }
  Task<> UnlockAsync();

  Subject<Collider&> _subjectEnter;
  Subscription _listening;
  bool _isLockForEnableTimming = false;
};

/// A zone that rises and sinks, and tells of every hero of the player who is found in it.
class GoSanctuary : public Component {
  Handle<Animator> _animator;
  Handle<CollisionEventHandler> _eventHandler;
  FIELDS(_animator, _eventHandler)

public:
  void Initialize();
  void Hide();
  Observable<Collider&>& OnEnter() { return _subjectEnter; }

private:
  void Awake() override { Initialize(); }

  Subject<Collider&> _subjectEnter;
  Subscription _listening;
};

#pragma once
#include "battle/character/CollisionEventHandler.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "master/define/StageEnums.h"

class AnimationClipPlayer;
class FloatingElement;

/// A way out at the edge of a room. While it is open it tells when a hero of the player walks in, and a marker at the
/// rim of the screen points to it.
class GoDoor : public Component {
  Maybe<CollisionEventHandler> _collisionEventHandler;
  Maybe<Node> _doorEffectNormal, _doorEffectBoss, _doorBlocker;
  FIELDS(_collisionEventHandler, _doorEffectNormal, _doorEffectBoss, _doorBlocker)

public:
  void Initiailze(E_Direction4 direction, bool isBoss);
  E_Direction4 Exit() const { return _exit; }
  Task<> OpenAsync();
  Task<> CloseAsync();
  /// One who stands in it when it is enabled doesn't count.
  void SetEnable(bool enable);
  /// What bars the way while it is not enabled.
  void ConnectDoorBlocker(const Handle<Node>& blocker) { _doorBlocker = blocker.get(); }
  Observable<E_Direction4>& OnEnter() { return _subjectEnter; }

private:
  void Update() override;
  void OnDestroy() override;
  Task<> MakeIndicatorAsync();

  Handle<AnimationClipPlayer> _animation;
  Handle<Node> _indicator;
  Ref<FloatingElement> _floating;
  Subscription _touches;
  Subject<E_Direction4> _subjectEnter;
  E_Direction4 _exit = E_Direction4::Up;
  int64_t _lockedUntilFrame = -1;
  bool _isOpen = false;
};

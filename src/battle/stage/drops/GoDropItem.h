#pragma once
#include "engine/core/FrameLoop.h"
#include "engine/core/Tween.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/render/components/TrailRenderer.h"
#include "engine/scene/Component.h"

class GoCharacterHero;

/// Something that is thrown up where it drops, bounces to a walkable spot nearby, and flies to the control hero when
/// that comes near or somebody sends it. With a collider it waits to be touched or sent instead.
class GoDropItem : public Component {
  Maybe<TrailRenderer> _trail;
  Maybe<MeshRenderer> _mesh;  // it lands on the underside of this
  Maybe<Node> _rotationRoot, _defaultRoot, _moveRoot, _groundRoot;
  FIELDS(_trail, _mesh, _rotationRoot, _defaultRoot, _moveRoot, _groundRoot)

public:
  enum class Phase { Drop, Grounded, MoveToPlayer };

  /// Whether it is thrown each time that it is activated.
  virtual bool ActiveEnable() const { return true; }
  virtual void SetPhase(Phase phase);
  /// Throws it from where it is.
  virtual void Play();
  bool IsThrown() const { return _dropSequence.has_value(); }
  /// Waits for it to land first. Without a hero it stays where it is. One that is on its way goes on.
  Task<> MoveToPlayerAsync();
  /// At once, wherever it is.
  void PickUp() { _subjectGet.Send(this); }

  Observable<Handle<GoDropItem>>& OnGet() { return _subjectGet; }

protected:
  virtual void OnFallDownStart() {}
  virtual void OnGrounded() {}
  virtual void OnStartMoveToPlayer() {}

  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

private:
  void Throw();
  void StopFalling();
  void WatchForHero();
  void StopWatching();
  Task<> FlyAsync(int32_t number);

  Subject<Handle<GoDropItem>> _subjectGet;
  std::optional<Tween> _dropSequence;
  Subscription _timerDispose, _touchDispose;
  bool _isGrounded = false, _isSent = false;
  int32_t _throw = 0;  // by which a flight notices that its drop is another by now

  Handle<GoCharacterHero> _awaitedHero;
  float _range = 0;
  int32_t _frameSkip = 0, _framesSkipped = 0;
};

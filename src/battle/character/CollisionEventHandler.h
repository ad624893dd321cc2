#pragma once
#include "engine/physics/Collider.h"
#include "engine/render/components/ParticleSystem.h"

class ICollisionAttacker;

/// Tells the contacts of its node's collider as streams, and picks out the attackers that aim at the node's tag. Two
/// timers pause it, so that an attack that lingers hits again afterwards; starting one ends the other.
class CollisionEventHandler : public Component, public ContactListener, public ParticleHitListener {
public:
  const Handle<Collider>& GetCollider();
  void Activate() { GetCollider()->SetEnabled(true); }
  void DeActivate() { GetCollider()->SetEnabled(false); }
  /// For good.
  void SetIgnoreLayer(int32_t layer) { _ignoreLayers |= 1u << layer; }

  /// Switches the collider off for these seconds of the game's clock.
  void ColliderOnOffTimer(float seconds);
  /// Leaves it on, and tells of no contact but those of particles.
  void IgnoreEventOnOffTimer(float seconds);
  /// The collider stays as it is.
  void StopTimers();
  bool IsOnOffTimer() const { return _isOnOffTimer; }
  void SetIsOnOffTimer(bool isOn) { _isOnOffTimer = isOn; }

  /// For an attacker that delivers itself, when its collider has entered.
  void Receive(ICollisionAttacker& attacker, const Collider& collider);

  Observable<Collider&>& OnEnterTrigger() { return _subjectTriggerEvent; }
  Observable<Collider&>& OnStay() { return _subjectStayEvent; }
  /// The other's node may have gone.
  Observable<Collider&>& OnExit() { return _subjectExitEvent; }
  Observable<const Collision&>& OnEnterCollision() { return _subjectCollisionEvent; }
  /// After the contact that brought it.
  Observable<ICollisionAttacker&>& OnCollisionDamageEvent() { return _subjectDamageEvent; }

private:
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerStay(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  void OnCollisionEnter(const Collision& collision) override;
  void OnParticleHit(Node& effect) override;
  void OnDisable() override;

  bool IsIgnored(const Collider& other) const;
  void CollisionProcess(const Component& other);
  Routine PauseCollider(float seconds);
  Routine PauseEvents(float seconds);

  Subject<const Collision&> _subjectCollisionEvent;
  Subject<Collider&> _subjectStayEvent, _subjectExitEvent, _subjectTriggerEvent;
  Subject<ICollisionAttacker&> _subjectDamageEvent;
  Handle<Collider> _collider;
  uint32_t _ignoreLayers = 0;
  bool _isOnOffTimer = false, _ignoreEvent = false;
};

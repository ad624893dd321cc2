#pragma once
#include "engine/physics/ContactListener.h"
#include "sample/battle/Fighter.h"

/// A missile: flies ahead until its trigger meets a foe or a wall, or its time is over.
class FlyingShot : public Component, public ContactListener {
public:
  void Launch(Handle<Fighter> shooter, float strength);
  void OnTriggerEnter(Collider& other) override;

protected:
  void FixedUpdate() override;

private:
  void Burst();

  float _speed = 15, _seconds = 1.3f;
  float _radius = 0;  // of the blast; 0 hits one foe
  std::string _burstEffect;
  FIELDS(_speed, _seconds, _radius, _burstEffect)

private:
  Handle<Fighter> _shooter;
  float _strength = 1;
  float _left = 0;  // seconds
};

#pragma once
#include "engine/physics/Collider.h"
#include "sample/battle/Fighter.h"

/// A ray ahead of the fighter that hurts again and again whoever stands in it. A red strip on the ground warns of it.
class BeamAttack : public Component {
public:
  void Fire(Vec3 at);
  bool IsFiring() const { return _isFiring; }

protected:
  void Awake() override;
  void OnDisable() override { Hide(); }

private:
  Routine Burn();
  void Hide();

  Handle<Node> _warning, _ray;
  Handle<Collider> _area;
  float _warnSeconds = 1.1f;
  int32_t _ticks = 5;
  float _tickSeconds = 0.14f;
  float _strength = 0.6f;  // of each tick
  FIELDS(_warning, _ray, _area, _warnSeconds, _ticks, _tickSeconds, _strength)

private:
  bool _isFiring = false;
};

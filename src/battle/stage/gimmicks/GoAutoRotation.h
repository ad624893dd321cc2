#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

class GoCharacterHero;
class IHeroController;

/// Carries objects in a ring around a target, a unit above its feet. It goes on while its own node is inactive.
class GoAutoRotation : public Component {
public:
  /// The objects become its children. Degrees a second; `radiusSpeed` is how fast the ring eases to its size.
  void Initialize(Handle<Node> target, std::vector<Handle<Node>> objects, float rotationSpeed, float radiusMin,
                  float radiusMax, float radiusSpeed);
  /// From now on it grows out for `time` seconds, and shrinks away for `cooltime`, in turn.
  void SetTime(float time, float cooltime);
  void SetDefendencyHero(Handle<IHeroController> controller, const Handle<GoCharacterHero>& hero);

private:
  void Turn();
  void CountTime();
  void ShowMembers(bool show) const;

  Handle<Node> _target;
  std::vector<Handle<Node>> _objects;
  std::vector<Vec3> _basePositions;
  float _rotationSpeed = 0, _radiusMin = 0, _radiusMax = 0, _radiusSpeed = 0;
  float _currentRadius = 0;  // a share of the way out
  float _time = 0, _cooltime = 0, _elapsed = 0;
  bool _isTime = false, _isActive = false;
  Subscription _dispose, _disposeTime;
};

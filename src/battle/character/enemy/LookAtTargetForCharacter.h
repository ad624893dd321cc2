#pragma once
#include "engine/scene/Component.h"

class GoCharacterBase;

/// Turns a part of a monster, such as a head or a turret, towards its target.
class LookAtTargetForCharacter : public Component {
public:
  bool ApplyShootDirection = true;  ///< Its shots go where the part looks.

  void Initialize(Handle<GoCharacterBase> characterBase);
  void On() { _isActive = true; }
  void Off() { _isActive = false; }
  Vec3 GetDirection() const { return _targetTrm->Forward(); }

private:
  void Update() override;

  float _rotationSpeed = 10;  // radians a second
  Handle<Node> _targetTrm;
  bool _fixY = true, _fixX = false, _enableToStart = true;
  FIELDS(_rotationSpeed, _targetTrm, _fixY, _fixX, _enableToStart, ApplyShootDirection)

private:
  Handle<GoCharacterBase> _parent;
  bool _isActive = false;
};

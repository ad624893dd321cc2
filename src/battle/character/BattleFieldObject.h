#pragma once
#include "engine/scene/Component.h"

/// Something on the field with a model of its own, which follows the turn of its frame with a tilt on top. Unless both
/// are set, the frame is its own node and the model the first child.
class BattleFieldObject : public Component {
  Maybe<Node> _parent, _target;
  float _angleX = 0;  // degrees about the world's x
  FIELDS(_parent, _target, _angleX)

public:
  void InitializeFieldObject(Handle<Node> parent, Handle<Node> target, float angle);
  void UpdateRotation();

protected:
  void Awake() final;
  virtual void OnAwake() {}
};

/// Gives its model the turn of its frame once, when it appears.
class BattleFieldObjectStatic : public Component {
  Maybe<Node> _parent, _target;
  FIELDS(_parent, _target)

protected:
  void Awake() override;
};

/*
 * Turns an object's model to match its frame: the static kind once in Awake, the other at each
 * UpdateRotation, with a tilt added.
 */
#include "battle/character/BattleFieldObject.h"

namespace {
void FindFrameAndModel(Node& own, Handle<Node>& frame, Handle<Node>& model) {
  // If either is missing, both are replaced by the own node and its first child.
  if (frame && model) return;
  frame = &own;
  model = own.Children().empty() ? nullptr : own.Children().front().get();
}
}  // namespace

void BattleFieldObject::Awake() {
  FindFrameAndModel(GetNode(), _parent, _target);
  OnAwake();
}

void BattleFieldObject::InitializeFieldObject(Handle<Node> parent, Handle<Node> target, float angle) {
  _parent = parent.get();
  _target = target.get();
  _angleX = angle;
}

void BattleFieldObject::UpdateRotation() {
  if (_parent && _target) _target->SetRotation(AngleAxis(_angleX, Right) * _parent->Rotation());
}

void BattleFieldObjectStatic::Awake() {
  FindFrameAndModel(GetNode(), _parent, _target);
  if (_target) _target->SetRotation(_parent->Rotation());
}

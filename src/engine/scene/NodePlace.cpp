#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "engine/scene/Node.h"

// The world matrix is made when it is asked for. A node whose matrix is old has only such nodes below it, so marking
// stops at the first of them.

void Node::MarkMoved() {
  if (_worldIsOld) return;
  _worldIsOld = true;
  if (_isWatched) TellWatchers(NodeChange::Place);
  for (auto& child : _children) child->MarkMoved();
}

const Mat4& Node::LocalToWorld() const {
  if (!_worldIsOld) return _world;
  static uint32_t lastStamp = 0;
  _world = Transform(_position, _rotation, _scale);
  if (_parent) _world = _parent->LocalToWorld() * _world;
  _worldStamp = ++lastStamp;
  _worldIsOld = false;
  return _world;
}

void Node::SetLocalPosition(Vec3 position) {
  if (position == _position) return;
  _position = position;
  MarkMoved();
}

void Node::SetLocalRotation(Quat rotation) {
  if (rotation == _rotation) return;
  _rotation = rotation;
  MarkMoved();
}

void Node::SetLocalScale(Vec3 scale) {
  if (scale == _scale) return;
  _scale = scale;
  MarkMoved();
}

Quat Node::Rotation() const { return _parent ? _parent->Rotation() * _rotation : _rotation; }

Vec3 Node::WorldScale() const { return _parent ? _parent->WorldScale() * _scale : _scale; }

void Node::SetPosition(Vec3 position) { SetLocalPosition(_parent ? _parent->ToLocal(position) : position); }

void Node::SetRotation(Quat rotation) {
  SetLocalRotation(_parent ? glm::inverse(_parent->Rotation()) * rotation : rotation);
}

void Node::SetForward(Vec3 direction, Vec3 up) {
  if (Normalize(direction) != Vec3(0)) SetRotation(LookRotation(direction, up));
}

/// Most of what moves stands below a holder at the origin.
Vec3 Node::ToLocal(Vec3 worldPoint) const {
  const Mat4& place = LocalToWorld();
  return place == Mat4(1) ? worldPoint : TransformPoint(glm::inverse(place), worldPoint);
}

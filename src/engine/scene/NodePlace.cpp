#include <cstring>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "engine/scene/Node.h"

// The world matrix is made when it is asked for. A node whose matrix is old has only such nodes below it, so marking
// stops at the first of them; and it doesn't begin where nobody below has asked since the last move.

namespace {
/// Whether places below are those of the world: most of what moves stands below holders at the origin.
bool IsAtOrigin(const Node* parent) {
  static constexpr Mat4 unmoved(1);
  return !parent || std::memcmp(&parent->LocalToWorld(), &unmoved, sizeof unmoved) == 0;
}
}  // namespace

void Node::MarkMoved() {
  if (_worldIsOld) return;
  _worldIsOld = true;
  TellWatchers(NodeChange::Place);
  if (!std::exchange(_isFollowed, false)) return;
  for (auto& child : _children) child->MarkMoved();
}

const Mat4& Node::LocalToWorld() const {
  if (!_worldIsOld) return _world;
  static uint32_t lastStamp = 0;
  _world = Transform(_position, _rotation, _scale);
  if (!IsAtOrigin(_parent)) _world = _parent->_world * _world;
  if (_parent) _parent->_isFollowed = true;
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

Quat Node::Rotation() const { return IsAtOrigin(_parent) ? _rotation : _parent->Rotation() * _rotation; }

Vec3 Node::WorldScale() const { return IsAtOrigin(_parent) ? _scale : _parent->WorldScale() * _scale; }

void Node::SetPosition(Vec3 position) { SetLocalPosition(IsAtOrigin(_parent) ? position : _parent->ToLocal(position)); }

void Node::SetRotation(Quat rotation) {
  SetLocalRotation(IsAtOrigin(_parent) ? rotation : glm::inverse(_parent->Rotation()) * rotation);
}

void Node::SetForward(Vec3 direction, Vec3 up) {
  if (Normalize(direction) != Vec3(0)) SetRotation(LookRotation(direction, up));
}

Vec3 Node::ToLocal(Vec3 worldPoint) const { return TransformPoint(glm::inverse(LocalToWorld()), worldPoint); }

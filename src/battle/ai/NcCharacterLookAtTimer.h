#pragma once
#include "engine/core/Subject.h"

class GoCharacterBase;
class Node;

/// Keeps a character turning towards something, from its making until the seconds are over or it is dropped. It turns
/// in one frame at least.
class NcCharacterLookAtTimer : public Object {
public:
  NcCharacterLookAtTimer(Handle<GoCharacterBase> parent, Handle<Node> target, float time, float rotationSpeedRate = 1);

  void Start();
  void ChangeTarget(Handle<Node> target) { _target = std::move(target); }
  void Dispose() { _disposable.Dispose(); }

private:
  Handle<Node> _target;
  Subscription _disposable;
  float _time;
  Handle<GoCharacterBase> _parent;
  float _rotationSpeedRate;
};

/*
 * Turns a character towards a node once a frame, from the constructor on, adding up frame time
 * until the span is over.
 */
#include "battle/ai/NcCharacterLookAtTimer.h"

#include "battle/character/GoCharacterBase.h"
#include "engine/core/Time.h"

NcCharacterLookAtTimer::NcCharacterLookAtTimer(Handle<GoCharacterBase> parent, Handle<Node> target, float time,
                                               float rotationSpeedRate)
    : _target(std::move(target)), _time(time), _parent(std::move(parent)), _rotationSpeedRate(rotationSpeedRate) {
  Start();
}

void NcCharacterLookAtTimer::Start() {
  _disposable = EveryFrame().Subscribe(_parent.get(), [this, elapsed = 0.0f]() mutable {
    elapsed += Time::Delta();
    // No return follows, so the frame that ends the span still turns.
    if (elapsed > _time) Dispose();
    _parent->LookAtUpdate(_target, _parent->LookAtRotationSpeed() * _rotationSpeedRate);
  });
}

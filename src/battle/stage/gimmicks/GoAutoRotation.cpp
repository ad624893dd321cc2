/*
 * Keeps a ring of objects turning around a target, with a per-frame `Turn` that spins, sizes and
 * places it. `SetTime` adds a second per-frame step, `CountTime`, which only flips `_isActive` and
 * hides or shows the objects; `Turn` reads that flag and eases `_currentRadius` towards 1 or 0.
 * `Initialize` has to come first, and calling it again ends a running `SetTime` cycle.
 */
#include "battle/stage/gimmicks/GoAutoRotation.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleTime.h"
#include "battle/view/input/IHeroController.h"
#include "engine/core/FrameLoop.h"

void GoAutoRotation::Initialize(Handle<Node> target, std::vector<Handle<Node>> objects, float rotationSpeed,
                                float radiusMin, float radiusMax, float radiusSpeed) {
  _disposeTime.Dispose();
  _isTime = _isActive = false;
  _target = std::move(target);
  _objects = std::move(objects);
  _rotationSpeed = rotationSpeed;
  _currentRadius = _radiusMin = radiusMin;
  _radiusMax = radiusMax;
  _radiusSpeed = radiusSpeed;

  _basePositions.clear();
  for (auto& object : _objects) {
    object->SetParent(&GetNode());
    // Spreads them evenly: four objects stand at 0, 90, 180 and 270 degrees.
    float degrees = 360 / float(_objects.size()) * float(_basePositions.size());
    _basePositions.push_back(Rotate(AngleAxis(degrees, Up), Forward));
  }
  _dispose = EveryFrame().Subscribe(this, [this] { Turn(); });
}

void GoAutoRotation::Turn() {
  if (!_target) {
    _disposeTime.Dispose();
    return _dispose.Dispose();
  }
  float delta = BattleTime::DeltaTime();
  Node& ring = GetNode();
  // Normalized because rounding errors would pile up over many frames of multiplying.
  ring.SetLocalRotation(glm::normalize(ring.LocalRotation() * AngleAxis(delta * _rotationSpeed, Up)));
  _currentRadius = Lerp(_currentRadius, _isActive ? 1 : 0, delta * _radiusSpeed);

  // Without `SetTime` the ring settles at `_radiusMin`. With it the lower end is 0, so a share of
  // 0.5 and a maximum of 4 give a radius of 2 and objects at half scale.
  float radius = Lerp(_isTime ? 0 : _radiusMin, _radiusMax, _currentRadius);
  for (size_t i = 0; i < _objects.size(); ++i) {
    if (!_objects[i]) continue;
    _objects[i]->SetLocalPosition(_basePositions[i] * radius);
    if (_isTime) _objects[i]->SetLocalScale(_currentRadius);
  }
  ring.SetPosition(_target->Position() + Up);
}

void GoAutoRotation::SetTime(float time, float cooltime) {
  _isTime = _isActive = true;
  _time = time;
  _cooltime = cooltime;
  _currentRadius = _elapsed = 0;
  _disposeTime = EveryFrame().Subscribe(this, [this] { CountTime(); });
}

void GoAutoRotation::CountTime() {
  _elapsed += BattleTime::DeltaTimePlayer();
  if (_elapsed >= (_isActive ? _time : _cooltime)) {
    _elapsed = 0;
    _isActive = !_isActive;
    if (_isActive) ShowMembers(true);
  } else if (!_isActive && _currentRadius <= 0.1f) {
    ShowMembers(false);
  }
}

void GoAutoRotation::ShowMembers(bool show) const {
  for (auto& object : _objects) {
    if (object) object->SetActive(show);
  }
}

// Angle, size and timers carry on. Once `Turn` has stopped for want of a target, only `Initialize`
// starts it again.
void GoAutoRotation::SetDefendencyHero(Handle<IHeroController>, const Handle<GoCharacterHero>& hero) {
  _target = &hero->GetNode();
}

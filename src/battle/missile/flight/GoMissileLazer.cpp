/*
 * Places a beam, measures how far it reaches and fits its hit box, end effect and lines to that
 * length. Each `Fly` first aims, then casts a ray unless the beam goes through everything, and
 * hands the result to `Draw`. The shot fixes the full length and the height, which later frames
 * only read. What follows its end, effect or script, starts from the hit box.
 */
#include "battle/missile/flight/GoMissileLazer.h"

#include <algorithm>

#include "battle/missile/MissileEffects.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "engine/core/Random.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"

void GoMissileLazer::OnAwake() {
  if (_lineRenderers.empty()) _lineRenderers = GetNode().GetAllBelow<LineRenderer>();
  if (_hitEffectRoot) _hitEffectRoot->SetActive(false);
}

/// It is drawn at once, so that nothing is left of the beam that the object was before.
void GoMissileLazer::ShootInternal() {
  GoMissileBase::ShootInternal();
  // The base may already have ended the shot, and then nothing must be set up or drawn.
  if (!IsOnField()) return;
  if (_hitBox) {
    _hitBox->Initialize(DamageParam(), KnockBackPower(), [this](std::string_view tag) { return IsTargetTag(tag); });
    _capsule = _hitBox->Get<CapsuleCollider>();
  }
  // Drawn once per shot, in hundredths: 800 gives 8 units.
  _length = float(Random::Shared().Range(Row().DistanceMin, Row().DistanceMax)) * 0.01f;
  _shotHeight = GetNode().Position().y;
  Fly(0);
}

void GoMissileLazer::Fly(float delta) {
  Aim();
  if (_penetrationType == PenetrationType::All) return Draw(_length, false, delta);
  BattleUtil& util = *BattleManager::Instance()->Util();
  // With `EnemyOnly` the ray sees only field objects, so characters don't shorten the beam.
  uint32_t layers = _penetrationType == PenetrationType::EnemyOnly ? util.LayerMaskFieldObject
                                                                   : util.GetCollisionLayerByTargetTeam(MyTeam());
  auto hit = Physics::Raycast(GetNode().Position(), GetNode().Forward(), _length, layers);
  Draw(hit ? hit->Distance : _length, hit.has_value(), delta);
}

void GoMissileLazer::Aim() {
  Node& node = GetNode();
  if (_selfUpdateTarget && _targetTrasform) {
    node.SetForward((_targetTrasform->Position() - node.Position()) * Vec3(1, 0, 1));
  }
  // This comes after the target, so a parent's direction wins over it. The height stays that of
  // the shot, whatever the parent does.
  const Node* parent = _updateType == UpdateType::None ? nullptr : Parent();
  if (!parent) return;
  node.SetPosition({parent->Position().x, _shotHeight, parent->Position().z});
  if (_updateType == UpdateType::ParentPositionWithDirection) node.SetForward(parent->Forward());
}

void GoMissileLazer::Draw(float length, bool isStopped, float delta) {
  const Node& node = GetNode();
  const Vec3 end = node.Position() + node.Forward() * length;
  if (_hitBox) {
    _hitBox->GetNode().SetForward(-node.Forward());
    _hitBox->GetNode().SetPosition(end);
  }
  if (_capsule) {
    // Read after the box has been placed, since its local z then tells the length in the missile's
    // own scale. A height of 10 puts the centre at 4.5, half a unit nearer to the beam's end than
    // the middle.
    float height = _hitBox->GetNode().LocalPosition().z;
    _capsule->SetHeight(height);
    _capsule->SetCenter({0, 0, height * 0.5f - 0.5f});
  }
  if (_hitEffectRoot) {
    _hitEffectRoot->SetPosition(end);
    _hitEffectRoot->SetActive(isStopped);
  }

  // The lines scale with the missile. So does a body that hurts by itself; a hit box stays at the beam's end.
  const int32_t points = std::max(_posCount, 2);
  // Length 10 at scale 2 with 3 points gives steps of 2.5, which the scale turns into 5 each. The
  // lower bounds keep both divisors above zero.
  const float step = length / (_hitBox ? std::max(node.LocalScale().z, 0.01f) : 1) / float(points - 1);
  for (auto& line : _lineRenderers) {
    if (!line) continue;
    line->SetPointCount(points);
    for (int32_t i = 0; i < points; ++i) line->SetPoint(i, {0, 0, step * float(i)});
    if (!_useOffsetAnimation) continue;
    line->TextureScale = length / _textureLengthScale;
    line->TextureOffset -= delta * _textureScrollSpeed;
  }
}

Vec3 GoMissileLazer::GetHitBoxPosition() const { return (_hitBox ? _hitBox->GetNode() : GetNode()).Position(); }

void GoMissileLazer::ShowDestroyEffect() {
  Manager()->Effects().Show(Row().DestroyEffect, GetHitBoxPosition(), Vec3(0), EffectSeconds);
}

void GoMissileLazer::DestroyMissile() {
  if (Row().DestroyMissileScript.empty()) return;
  // Nobody waits for the script; it goes on from the beam's far end in the beam's direction.
  MissileShooter()
      ->ShootAsync(GetHitBoxPosition(), GetNode().Forward(), Manager()->Script(Row().DestroyMissileScript),
                   DamageParam()->Copy(&GetNode()))
      .Forget();
}

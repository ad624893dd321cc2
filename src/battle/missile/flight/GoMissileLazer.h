#pragma once
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/GoMissileBase.h"
#include "engine/render/components/LineRenderer.h"
#include "master/define/E_MissileLogicType.h"

class CapsuleCollider;

/// What a beam takes over from whom it comes.
ENUM(LazerUpdateType, None, ParentPositionOnly, ParentPositionWithDirection)
/// What it goes through: nothing, characters, or walls too.
ENUM(LazerPenetrationType, Default, EnemyOnly, All)

/// A beam along its facing, measured anew in each frame. Its hit box stands at the far end and looks back, with a
/// capsule that covers the length. Only its lifetime ends it.
class GoMissileLazer : public GoMissileBase {
public:
  using UpdateType = LazerUpdateType;
  using PenetrationType = LazerPenetrationType;

  bool FliesAs(E_MissileLogicType type) const override { return type == E_MissileLogicType::Lazer; }

protected:
  void OnAwake() override;
  void ShootInternal() override;
  void Fly(float delta) override;
  bool IsCheckDestroyCondition() const override { return false; }
  Vec3 GetHitBoxPosition() const override;
  void ShowDestroyEffect() override;
  void DestroyMissile() override;

private:
  void Aim();
  void Draw(float length, bool isStopped, float delta);

  Maybe<GoCollisionAttacker> _hitBox;
  Maybe<Node> _hitEffectRoot;                        // shows where something stops the beam
  std::vector<Handle<LineRenderer>> _lineRenderers;  // empty for all below it
  int32_t _posCount = 2;
  LazerUpdateType _updateType = LazerUpdateType::None;
  bool _selfUpdateTarget = false;  // it keeps pointing at its target
  LazerPenetrationType _penetrationType = LazerPenetrationType::Default;
  bool _useOffsetAnimation = false;
  float _textureScrollSpeed = 10, _textureLengthScale = 25;
  FIELDS(_hitBox, _hitEffectRoot, _lineRenderers, _posCount, _updateType, _selfUpdateTarget, _penetrationType,
         _useOffsetAnimation, _textureScrollSpeed, _textureLengthScale)

private:
  Handle<CapsuleCollider> _capsule;
  float _length = 0, _shotHeight = 0;
};

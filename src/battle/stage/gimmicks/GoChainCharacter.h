#pragma once
#include "battle/missile/GoCollisionAttacker.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/scene/Component.h"

class CapsuleCollider;
class DamageParameter;
class GoCharacterBase;

/// A chain between two characters that hurts the foes who touch it. It ends when either dies, and may be used again.
class GoChainCharacter : public Component {
  Handle<Node> _root;
  Handle<GoCollisionAttacker> _hitBox;  // a child, with a capsule along its z
  std::vector<Handle<LineRenderer>> _lineRenderers;
  int32_t _posCount = 2;
  std::string _hitEffect = "fx_hit";
  FIELDS(_root, _hitBox, _lineRenderers, _posCount, _hitEffect)

public:
  /// Who stays in it is hit again after each `colliderResetTime` seconds; with 0, never.
  void Initialize(Handle<GoCharacterBase> parent, Handle<GoCharacterBase> target, Ref<DamageParameter> damage,
                  int32_t knockBackPower, float colliderResetTime);
  void Release();

private:
  /// Its figure may be taken away and used for somebody else.
  struct End {
    Handle<GoCharacterBase> Character;
    int32_t Life = 0;
    bool IsSame() const;
  };

  void OnDestroy() override { Unchain(); }
  void Unchain();
  void Step();
  void Stretch(Vec3 from, Vec3 to);
  Task<> ShowHitAsync(Vec3 victim);

  End _parent, _target;
  Handle<CapsuleCollider> _capsule;
  std::vector<Vec3> _points;
  float _resetTime = 0, _sinceReset = 0;
  Subscription _dispose, _hitDispose;
};

#pragma once
#include "battle/missile/GoCollisionAttacker.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/scene/Component.h"
#include "master/define/CharacterEnums.h"

class GoCharacterBase;
class GoMissileBase;

/// A small beam that hangs on a flying missile and reaches for the foe that it is given, hurting it again and again.
class GoMissileSkillMoveLazer : public Component {
  Handle<GoCollisionAttacker> _hitBox;
  Maybe<Node> _end, _activeController;
  std::vector<Handle<ParticleSystem>> _partiles;  // stretched along the beam
  FIELDS(_hitBox, _end, _activeController, _partiles)

public:
  /// It hurts every `repeatTime` seconds of its team's time, with this share of the missile's damage.
  void Initialize(float repeatTime, float maxDistance, GoMissileBase& parent, float attackRate);
  void Active();
  void DeActive() { _active = false; }
  /// May be null.
  void SetTarget(Handle<GoCharacterBase> target);
  void Clear();
  const Handle<GoCollisionAttacker>& HitBox() const { return _hitBox; }

private:
  void LateUpdate() override;  // when the missile has made its step, which would take the hit box off its foe
  void ShowParticles(bool show);
  void Withdraw();

  Handle<GoCharacterBase> _target;
  float _repeatTime = 0, _maxDistance = 0, _curTime = 0;
  uint32_t _targetLayer = 0;
  E_Team _myTeam = E_Team::Player;
  bool _active = false;
};

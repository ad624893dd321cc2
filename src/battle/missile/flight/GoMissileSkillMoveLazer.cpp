/*
 * Keeps a beam turned towards one foe and puts a hit box where a ray strikes the target layer,
 * which may be on someone standing in between. Initialize has to come first, since it sets the
 * damage, the layer and the timer. After that, Active and SetTarget decide whether LateUpdate aims
 * or withdraws. A frame without activation, target or ray hit ends in Withdraw, which hides the
 * beam and switches the hit box off.
 */
#include "battle/missile/flight/GoMissileSkillMoveLazer.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "engine/physics/Physics.h"

void GoMissileSkillMoveLazer::Initialize(float repeatTime, float maxDistance, GoMissileBase& parent, float attackRate) {
  _repeatTime = repeatTime;
  _maxDistance = maxDistance;
  _curTime = 0;
  _myTeam = parent.MyTeam();
  _targetLayer = BattleManager::Instance()->Util()->GetCollisionLayerByTargetTeam(_myTeam);
  _hitBox->Initialize(parent.DamageParam()->Copy(attackRate), parent.KnockBackPower(),
                      [team = _myTeam](std::string_view tag) { return BattleUtil::IsTargetTag(team, tag); });
  _hitBox->Collider()->SetEnabled(true);
  _target = nullptr;
  Withdraw();
}

void GoMissileSkillMoveLazer::Active() {
  _active = true;
  if (_activeController) _activeController->SetActive(true);
  _hitBox->GetNode().SetActive(true);
}

void GoMissileSkillMoveLazer::SetTarget(Handle<GoCharacterBase> target) {
  _target = std::move(target);
  if (!_target) ShowParticles(false);
}

void GoMissileSkillMoveLazer::Clear() {
  Withdraw();
  _hitBox->Collider()->SetEnabled(false);
  _active = false;
}

void GoMissileSkillMoveLazer::LateUpdate() {
  if (!_target || !_active) return Withdraw();
  _curTime += BattleTime::GetDeltaTime(_myTeam);
  // The remainder is kept, so the rhythm doesn't drift with the frame rate: with a repeat time of
  // 0.2, a timer of 0.25 goes on from 0.05. One frame resets the collider once at most.
  if (_curTime > _repeatTime) {
    _curTime -= _repeatTime;
    _hitBox->ResetCollider();
  }

  const Vec3 origin = GetNode().Position(), direction = Normalize(_target->Position() - origin);
  auto hit = Physics::Raycast(origin, direction, _maxDistance, _targetLayer);
  if (!hit) return Withdraw();
  GetNode().SetForward(direction);  // first, since it takes the hit box along
  _hitBox->GetNode().SetPosition(hit->Point);
  _hitBox->GetNode().SetActive(true);
  if (_end) _end->SetPosition(hit->Point);
  ShowParticles(true);
  for (auto& particles : _partiles) particles->SizeY = hit->Distance / 2;
}

void GoMissileSkillMoveLazer::Withdraw() {
  // Has to look before the next line switches the node off. Later calls in a row then leave the
  // position alone.
  if (_hitBox->GetNode().IsSelfActive()) _hitBox->GetNode().SetLocalPosition(Vec3(0));
  _hitBox->GetNode().SetActive(false);
  ShowParticles(false);
}

void GoMissileSkillMoveLazer::ShowParticles(bool show) {
  for (auto& particles : _partiles) particles->GetNode().SetActive(show);
}

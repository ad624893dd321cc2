/*
 * Each frame swings one node towards the target of the character it was given, by a limited angle,
 * and rests while switched off or without a target.
 */
#include "battle/character/enemy/LookAtTargetForCharacter.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleTime.h"

void LookAtTargetForCharacter::Initialize(Handle<GoCharacterBase> characterBase) {
  _parent = std::move(characterBase);
  _isActive = _enableToStart;
}

void LookAtTargetForCharacter::Update() {
  if (!_isActive || !_parent || !_parent->Target()) return;
  Vec3 wanted = _parent->Target()->Position() - GetNode().Position();
  // A zeroed axis drops out: with y at 0 the target's height plays no part.
  if (_fixX) wanted.x = 0;
  if (_fixY) wanted.y = 0;
  _targetTrm->SetForward(
      RotateTowards(GetDirection(), wanted, _rotationSpeed * BattleTime::GetDeltaTime(_parent->MyTeam())));
}

/*
 * Puts a mark under one target at a time: Targeting shows it and plays its animation, Update keeps
 * it in place, and Hide forgets the target, so the same one can be marked again.
 */
#include "battle/stage/GoTargeting.h"

#include "battle/character/GoCharacterBase.h"
#include "engine/core/Tween.h"

void GoTargeting::Targeting(Handle<GoCharacterBase> character) {
  if (!character || character == _currentTarget || !character->IsActive()) return;
  _currentTarget = std::move(character);
  Follow();
  GetNode().SetActive(true);
  _animation->SetNormalizedTime(0);
  Tween::KillAll(this);
  Tween(this, 0.25f, [this](float share) { _animation->SetNormalizedTime(share); });
}

void GoTargeting::Hide() {
  if (!GetNode().IsSelfActive()) return;
  _currentTarget = nullptr;
  Tween::KillAll(this);
  GetNode().SetActive(false);
}

void GoTargeting::Update() {
  // A target that was destroyed must hide the mark, while an empty handle just means there is
  // nothing to follow.
  if (_currentTarget.IsDestroyed()) return Hide();
  if (!_currentTarget) return;
  if (_currentTarget->IsDie() || !_currentTarget->IsActive()) return Hide();
  Follow();
}

void GoTargeting::Follow() { GetNode().SetPosition(_currentTarget->GetNode().Position() - Up * 0.01f); }

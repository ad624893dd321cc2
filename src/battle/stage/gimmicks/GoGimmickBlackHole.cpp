/*
 * Contact events keep a list of caught characters and point their gravity velocity at the centre.
 * A per-frame timer hurts whoever is on that list, and a second one ends the hole. Leaving,
 * turning invincible or the hole's release sets the pull back to zero.
 */
#include "battle/stage/gimmicks/GoGimmickBlackHole.h"

#include "base/sound/SoundExtension.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "engine/core/FrameLoop.h"

// Figures are reused, so a valid handle isn't enough: one caught with life 4 that now reports 5 is
// somebody else.
bool GoGimmickBlackHole::Caught::IsStillThere() const { return Character && Character->LifeNumber() == Life; }

Task<> GoGimmickBlackHole::InitializeAsync(E_Team myTeam, int32_t speed) {
  _myTeam = myTeam;
  auto contacts = GetNode().Ensure<CollisionEventHandler>();
  SoundExtension::PlayBattleSe("se_blackhole");
  _disposables.Add(contacts->OnStay().Subscribe([this, speed](Collider& other) {
    auto prey = Prey(other);
    // Someone who turns invincible while inside is no longer prey and is freed here, without
    // waiting for the exit.
    if (!prey) return LetGo(other);
    Vec3 inwards = Normalize(GetNode().Position() - prey->Character->Position());
    // A speed of 250 gives a pull of 2.5 units a second.
    prey->Character->SetGravityVelocity(inwards * float(speed) * 0.01f);
    if (!_applyCharacters.Contains(*prey)) _applyCharacters.Add(*prey);
  }));
  _disposables.Add(contacts->OnExit().Subscribe([this](Collider& other) { LetGo(other); }));
  co_return;
}

void GoGimmickBlackHole::LetGo(const Collider& other) {
  auto character = LeaverOf(other);
  // Only a character on the list is reset, so the gravity velocity of one this hole never caught
  // stays untouched.
  if (character && _applyCharacters.Remove(Caught{character, character->LifeNumber()}))
    character->SetGravityVelocity(Vec3(0));
}

std::optional<GoGimmickBlackHole::Caught> GoGimmickBlackHole::Prey(const Collider& other) const {
  auto team = TeamOf(other);
  if (!team || team == _myTeam) return {};
  auto character = CharacterOf(other);
  if (!character || character->IsInvincibility()) return {};
  return Caught{character, character->LifeNumber()};
}

void GoGimmickBlackHole::SetHero(Handle<GoCharacterHero> hero, int32_t keyForDamageCollect) {
  _parentHero = std::move(hero);
  _keyForDamageCollect = keyForDamageCollect;
}

void GoGimmickBlackHole::SetDamage(Ref<DamageParameter> damage, float repeatTime) {
  _disposables.Add(EveryFrame().Subscribe([=, this, elapsed = 0.0f]() mutable {
    // The overshoot is dropped: with a repeat time of 0.5 and frames of 0.2, it hurts at 0.6 and
    // counts again from 0.
    if ((elapsed += BattleTime::GetDeltaTime(_myTeam)) < repeatTime) return;
    elapsed = 0;
    Hurt(damage);
  }));
}

void GoGimmickBlackHole::Hurt(const Ref<DamageParameter>& damage) {
  for (Caught caught : _applyCharacters) {
    auto& victim = caught.Character;
    if (!caught.IsStillThere() || victim->IsDie() || !victim->GetNode().IsActive()) continue;
    int64_t dealt = victim->DamageByManual(damage);
    if (!_parentHero || _keyForDamageCollect == 0) continue;
    _parentHero->AddCustomDamageCollect(_keyForDamageCollect, dealt);
    // The victim was alive before the blow, so being dead now means that this blow killed it.
    if (victim && victim->IsDie()) _parentHero->SendKillEnemyByActive(victim);
  }
}

void GoGimmickBlackHole::SetLifeCycle(float lifetime) {
  _disposables.Add(EveryFrame().Subscribe([=, this, age = 0.0f]() mutable {
    if ((age += BattleTime::GetDeltaTime(_myTeam)) >= lifetime) GetNode().Destroy();
  }));
}

void GoGimmickBlackHole::Release() {
  // The contacts go first, so that nobody is caught again while the list is emptied. A second call
  // finds an empty list.
  _disposables.Dispose();
  for (auto& caught : std::exchange(_applyCharacters, {})) {
    if (caught.IsStillThere()) caught.Character->SetGravityVelocity(Vec3(0));
  }
}

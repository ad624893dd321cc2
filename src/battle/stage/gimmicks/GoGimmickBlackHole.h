#pragma once
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "engine/core/Object.h"
#include "engine/core/Subject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/SphereCollider.h"
#include "master/define/CharacterEnums.h"

class DamageParameter;
class GoCharacterHero;

/// A sphere that draws the characters of other teams to its centre, and may hurt them there. Its times are its team's.
class GoGimmickBlackHole : public GoGimmickBase {
  Handle<SphereCollider> _collider;
  FIELDS(_collider)

public:
  /// `speed` in hundredths of a unit a second.
  Task<> InitializeAsync(E_Team myTeam, int32_t speed);
  /// Who is credited with its damage and kills; with key 0, nobody.
  void SetHero(Handle<GoCharacterHero> hero, int32_t keyForDamageCollect);
  void SetDamage(Ref<DamageParameter> damage, float repeatTime);
  /// Then it destroys its node.
  void SetLifeCycle(float lifetime);
  void SetRadius(float radius) { _collider->SetRadius(radius); }
  void Release();

private:
  /// One who died in it may be alive again elsewhere.
  struct Caught {
    Handle<GoCharacterBase> Character;
    int32_t Life;
    bool IsStillThere() const;
    bool operator==(const Caught&) const = default;
  };

  void OnDestroy() override { Release(); }
  std::optional<Caught> Prey(const Collider& other) const;
  void LetGo(const Collider& other);
  void Hurt(const Ref<DamageParameter>& damage);

  E_Team _myTeam = E_Team::Player;
  List<Caught> _applyCharacters;
  Handle<GoCharacterHero> _parentHero;
  int32_t _keyForDamageCollect = 0;
  Subscriptions _disposables;
};

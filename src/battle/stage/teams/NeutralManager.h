#pragma once
#include "battle/stage/teams/HeroTeam.h"
#include "engine/core/Subject.h"

class BattlePrefabCache;
class ICollisionAttacker;
struct DamageInfo;

/// The third side, which fights both others: the league's opponent with its companions. Empty in other battles.
class NeutralManager : public HeroTeam {
public:
  NeutralManager(Handle<BattlePrefabCache> prefabCache, Handle<MissileManager> missileManager);

  const Members& FieldEemies() const { return _teams; }
  /// Heroes that haven't begun to die.
  int32_t FieldEnemyCount() const;
  /// Also while one is being made.
  bool IsExistEnemy() const { return _isLoading || FieldEnemyCount() >= 1; }

  using HeroTeam::GetClosestCharacter;
  /// Where nobody qualifies, the first member, even a dead one.
  Handle<GoCharacterBase> GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive = {}) const override;
  Handle<GoCharacterHero> GetMainHero() const override;

  Task<Handle<GoCharacterHero>> CreateHeroAsync(Ref<DataCharacterHero> data, Vec3 pos);
  /// Sets everybody on the player's control hero; nothing without one.
  void Start();
  void SetAiTarget(Handle<GoCharacterBase> characterBase);

  Observable<>& OnEnemyAllDie() { return _subjectEnemyAllDie; }
  Observable<>& OnEnemyDie() { return _subjectEnemyDie; }
  Observable<Handle<GoCharacterBase>>& OnEnemyDieBefore() { return OnDieBefore(); }
  Observable<Handle<GoCharacterBase>>& OnSpawned() { return _subjectSpawned; }
  Observable<Handle<GoCharacterBase>, ICollisionAttacker&>& OnEnemyCollisionDamage() { return _subjectCollisionDamage; }
  Observable<const DamageInfo&>& OnEnemyDamage() { return _subjectDamage; }

private:
  void AddMember(Handle<GoCharacterHero> hero, Vec3 pos);
  /// For all its lives: in the league it gets up again.
  void WatchHero(const Handle<GoCharacterHero>& hero);

  bool _isLoading = false;

  Subject<> _subjectEnemyAllDie, _subjectEnemyDie;
  Subject<Handle<GoCharacterBase>> _subjectSpawned;
  Subject<Handle<GoCharacterBase>, ICollisionAttacker&> _subjectCollisionDamage;
};

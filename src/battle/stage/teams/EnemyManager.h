#pragma once
#include <unordered_map>

#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/Subject.h"

class BattlePrefabCache;
class DataCharacterEnemy;
class DataStagwWaveGroupManager;
class EnemyFactory;
class EnemyLoot;
class GoCharacterEnemy;
class ICollisionAttacker;
class MissileManager;
struct DamageInfo;

/// The monsters' side: puts them on the field, tells of their hits and deaths as one team, and counts the kills.
/// Figures are used again, so a handle that was kept over a wait may show another enemy: compare its `LifeNumber`.
class EnemyManager : public ITeamManager {
public:
  EnemyManager(Handle<BattlePrefabCache> prefabCache, Handle<MissileManager> missileManager);
  ~EnemyManager() override;

  /// Also those whose death is still playing.
  const Members& Characters() const override { return _fieldEnemies; }
  const Members& FieldEemies() const { return _fieldEnemies; }
  /// Those that haven't begun to die.
  int32_t FieldEnemyCount() const { return _fieldEnemyCount; }
  /// Also while one is being made.
  bool IsExistEnemy() const { return _fieldEnemyCount >= 1 || _isLoading; }
  bool IsExistBoss() const { return _bossEnemyCount > 0; }
  bool IsPlayDieAnimation() const;
  /// Whether a death still does something: a last shot, a blast, or those into whom a boss has split.
  bool IsLastActPlaying() const;
  int32_t EnemyKillCount() const { return _killCount; }
  void SetEnemyKill(int32_t kill) { _killCount = kill; }
  /// Of every boss since the last `Clear`.
  const List<Ref<DataCharacterEnemy>>& BossDatas() const { return _bossDatas; }

  /// Where nobody qualifies, the first member, even a dead one.
  Handle<GoCharacterBase> GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive = {}) const override;
  Handle<GoCharacterBase> GetClosestCharacter(Handle<GoCharacterBase> self,
                                              Handle<GoCharacterBase> exclusive = {}) const override;
  /// A living one, or none.
  Handle<GoCharacterBase> GetClosestEnemy(Vec3 pos, Handle<GoCharacterBase> exclusive = {}) const;
  Handle<GoCharacterHero> GetMainHero() const override { return nullptr; }

  /// Has the figures and missiles of a stage's waves ready before the first one comes.
  Task<> PreloadAsync(Ref<DataStagwWaveGroupManager> waveGroupManager);
  /// Sets those who are there on the control hero; nothing without one.
  void Start();
  /// Placed and active; the caller starts its logic. Empty without a figure, and from a release until the next `Start`.
  Task<Handle<GoCharacterEnemy>> CreateEnemy(Ref<DataCharacterEnemy> data, Vec3 position);
  /// Also after a release.
  Task<Handle<GoCharacterEnemy>> CreateEnemyForEditor(Ref<DataCharacterEnemy> data, Vec3 position);

  void SetAiTarget(Handle<GoCharacterBase> character);
  void SetInvincibilityMode(bool on);
  void StopLogic();

  /// Whether one would have fallen, and will as soon as its guard ends.
  bool IsAnyBeaten() const;
  /// The living vanish, uncounted and without drops.
  void RemoveForBossClear(bool bossRemove);
  /// Nothing for one that is dying or has left the field.
  void RemoveForBossClear(Handle<GoCharacterBase> enemy);
  /// Lets deaths play out for a moment.
  Task<> ReleaseForSceneMove();
  void Clear();

  Observable<Handle<GoCharacterBase>>& OnSpawned() { return _subjectSpawned; }
  Observable<Handle<GoCharacterBase>, ICollisionAttacker&>& OnEnemyCollisionDamage() { return _subjectCollisionDamage; }
  Observable<const DamageInfo&>& OnEnemyDamage() { return _subjectDamage; }
  Observable<Handle<GoCharacterBase>>& OnEnemyHitCritical() { return _subjectHitCritical; }
  /// A death begins: the kill is counted, the drops are still to fall.
  Observable<Handle<GoCharacterBase>>& OnEnemyDieBefore() { return OnDieBefore(); }
  /// A death is over; twice for an enemy that vanishes.
  Observable<>& OnEnemyDie() { return _subjectEnemyDie; }
  Observable<>& OnEnemyAllDie() { return _subjectEnemyAllDie; }
  /// An enemy is taken off the field without dying.
  Observable<Handle<GoCharacterEnemy>>& OnEnemyRemoved() { return _subjectEnemyRemoved; }

private:
  /// What belongs to one life of a figure.
  struct Placement {
    Handle<GoCharacterEnemy> Enemy;
    bool IsBoss = false, IsDying = false;
    int32_t DropCount = 0;
    Subscription CollisionRelay, DamageRelay, DeathBegins, DeathEnds;
  };

  void EnemySetting(Handle<GoCharacterEnemy> enemy, Vec3 position);
  void Watch(Placement& placement);
  Placement* PlacementOf(const Handle<GoCharacterBase>& enemy);
  void CountOut(Placement& placement);
  void BeginDeath(Handle<GoCharacterEnemy> enemy);
  void OnEnemyDieEvent(Handle<GoCharacterEnemy> enemy);
  void ForceRemove(Placement& placement, bool passDieEvent);

  Ref<EnemyFactory> _factory;
  Ref<EnemyLoot> _loot;
  Handle<MissileManager> _missileManager;
  Members _fieldEnemies;
  std::unordered_map<Handle<GoCharacterBase>, Placement> _placements;
  List<Ref<DataCharacterEnemy>> _bossDatas;
  int32_t _fieldEnemyCount = 0, _bossEnemyCount = 0, _killCount = 0;
  int32_t _clearCount = 0;  // by which a spawn notices that its stage has gone meanwhile
  bool _isLoading = false, _isReleaseForSceneMove = false;

  Subject<> _subjectEnemyAllDie, _subjectEnemyDie;
  Subject<Handle<GoCharacterBase>> _subjectHitCritical, _subjectSpawned;
  Subject<Handle<GoCharacterEnemy>> _subjectEnemyRemoved;
  Subject<Handle<GoCharacterBase>, ICollisionAttacker&> _subjectCollisionDamage;
};

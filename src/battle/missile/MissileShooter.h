#pragma once
#include <optional>

#include "battle/character/status/DamageParameter.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Subject.h"
#include "engine/scene/Node.h"
#include "master/attack/MissileScriptMaster.h"

enum class E_Team : int32_t;
class DataCharacter;
class GoCharacterBase;
class GoMissileBase;
class MissileManager;

/// Fires missile scripts for one owner, in the time of its team, and tells what their missiles hit. Scripts run side by
/// side; what they have launched flies on whatever becomes of the shooter.
class MissileShooter : public Object {
public:
  /// When `parent` is destroyed, what is pending stops. It may be empty.
  MissileShooter(Handle<MissileManager> manager, E_Team myTeam, Handle<Node> parent);

  /// Has ended when it returns: all entries have begun, their later shots follow. Each missile gets a copy of the
  /// damage.
  Task<> ShootAsync(Vec3 shootPos, Vec3 direction, Ref<DataMissileScript> script, Ref<DamageParameter> damageParameter,
                    int32_t inheritCount = 0, std::optional<Vec3> targetPos = {}, Handle<Node> target = {},
                    Handle<Node> shootBone = {});
  /// One missile, with the damage itself. What it does counts like the rest.
  Task<Handle<GoMissileBase>> ShootOneAsync(Vec3 shootPos, Vec3 direction, Ref<DataMissile> data,
                                            Ref<DamageParameter> damageParameter, int32_t inheritCount = 0,
                                            Handle<Node> target = {});
  /// Halts what is pending, unless another script begins before its wait is over.
  void Stop() { _isStopped = true; }

  /// Null where it shoots for no character.
  Ref<DataCharacter> Owner() const;
  /// Its death stops the shots, and ends the missiles of the scripts that ask for that.
  void SetParentCharacter(Handle<GoCharacterBase> character);
  /// Its motion is cut short: no more shots, and of those missiles none that hasn't come down yet.
  void BreakOff();
  void DisableStopByDie() { _disableStopByDie = true; }
  E_Team MyTeam() const { return _myTeam; }
  void SetTeam(E_Team team) { _myTeam = team; }
  void SetShootSeVolume(float volume) { _shootSeVolume = volume; }

  /// Of all confirmed hits, and of what was dealt without a missile.
  int64_t DamageTotal() const { return _damageTotal; }
  void ClearDamageMeter() { _damageTotal = 0; }
  // Its missiles tell of what they do.
  void TellTouch(GoCharacterBase& character, GoMissileBase& missile);
  void CountHit(GoCharacterBase& character, int64_t damage);
  void TellKill(GoCharacterBase& character);
  // What its owner deals in other ways, by blades, thorns or fire. These tell the kill, too.
  /// Confirmed, and about to be taken.
  void CountBlow(GoCharacterBase& victim, int64_t damage);
  /// Taken.
  void CountWound(GoCharacterBase& victim, int64_t damage);

  /// It has been placed and is about to be launched.
  Observable<Handle<GoMissileBase>>& OnCreate() { return _subjectCreate; }
  Observable<Handle<GoCharacterBase>, Handle<GoMissileBase>>& OnHitCharacter() { return _subjectHitCharacter; }
  Observable<Handle<GoCharacterBase>, int64_t>& OnHitConfirmEvent() { return _subjectHitConfirm; }
  Observable<Handle<GoCharacterBase>>& OnKillEnemy() { return _subjectKill; }

private:
  /// One entry of a script while it runs; each shot finds the aim as the one before left it. The damage carries what
  /// the owner adds to this attack: its rate, its kind and its missile skills.
  struct Firing {
    Ref<MissileScriptMaster> Pattern;
    Ref<DataMissile> Missile;
    Ref<DamageParameter> Damage;
    Vec3 Position, Direction;
    std::optional<Vec3> TargetPosition;
    Handle<Node> Target, Bone;
    int32_t InheritCount;
  };
  struct Launch {
    Vec3 Position, Direction;
    float VolleyPlace;
  };
  struct LinkedMissile {
    Handle<GoMissileBase> Missile;
    int32_t FlightId;
    bool IsOver() const;
  };

  Task<> FireAsync(Firing firing);
  void ShakeCamera(const Firing& firing) const;
  void BeginVolley(Firing& firing) const;
  Launch Aim(Firing& firing, Vec3 side, int32_t index) const;
  void AimAnew(Firing& firing, Vec3 position) const;
  Handle<GoCharacterBase> PickTarget(int32_t manner, Vec3 position) const;
  bool Fire(const Firing& firing, Launch launch);
  static void Place(GoMissileBase& missile, Vec3 position, Vec3 direction);
  void EndLinkedMissiles(bool onlyWaiting);
  bool IsCancelled() const { return _isStopped || (_watchesParent && !_parent); }
  bool IsOver(const Firing& firing, int32_t breaksBefore) const;

  Handle<MissileManager> _manager;
  E_Team _myTeam;
  Handle<Node> _parent;
  Handle<GoCharacterBase> _parentCharacter;
  Subscription _parentDying;
  std::vector<LinkedMissile> _linkDestroyMissiles;
  float _shootSeVolume;
  int64_t _damageTotal = 0;
  int32_t _breaks = 0;  // an owner may be well or alive again when a wait is over
  bool _isStopped = false, _watchesParent = false, _disableStopByDie = false;

  Subject<Handle<GoMissileBase>> _subjectCreate;
  Subject<Handle<GoCharacterBase>, Handle<GoMissileBase>> _subjectHitCharacter;
  Subject<Handle<GoCharacterBase>, int64_t> _subjectHitConfirm;
  Subject<Handle<GoCharacterBase>> _subjectKill;
};

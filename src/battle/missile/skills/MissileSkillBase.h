#pragma once
#include "domain/data/attack/DataMissileSkill.h"
#include "engine/core/Task.h"
#include "engine/scene/Node.h"
#include "master/attack/MissilePropertyMaster.h"

class Collider;
class GoCharacterBase;
class GoMissileBase;

/// A modifier that rides on a missile, which owns it and calls its hooks. It serves one flight at a time, from
/// `Initialize` to `ReleaseFlight`, and must carry nothing into the next.
class MissileSkillBase : public Object {
public:
  virtual void Initialize(GoMissileBase& missile, Ref<DataMissileSkill> data);
  /// Before speed, scale and collider are set, so that bonuses count. Attaches the row's effect.
  virtual void OnShootEvent(GoMissileBase& missile);
  /// A target has been touched and not yet hurt. Either may be null.
  virtual void OnAttackEvent(Collider* collider, GoCharacterBase* character) {}
  /// Applies the record's timed effect.
  virtual void OnHitConfirmEvent(GoCharacterBase& character, int64_t damage);
  virtual void OnCollisionObstacleEvent(Collider& collider) {}
  virtual void OnDestroyEvent(GoMissileBase& missile) {}
  virtual void ReleaseFlight() {}

  const Ref<DataMissileSkill>& Data() const { return _data; }
  int32_t Level() const { return _data->Level(); }
  /// Whether the missile is of a generation on which it acts.
  bool IsSkillable() const;

protected:
  GoMissileBase& Parent() const { return *_missile; }
  const MissilePropertyMaster& Row() const { return *_data->Master(); }
  void ApplyTimeEffect(GoCharacterBase& character) const;
  /// The caller gives it back to the battle's effect pool.
  static Task<Handle<Node>> CreateEffect(std::string assetname, Vec3 position);

private:
  Handle<GoMissileBase> _missile;
  Ref<DataMissileSkill> _data;
};

#pragma once
#include <string>

#include "engine/core/List.h"
#include "master/attack/MissileMaster.h"

enum class E_MissileLogicType : int32_t;
enum class E_MissileSpawnPosition : int32_t;
class DataMissileSkill;

/// One kind of projectile: its row and its own modifiers. What its owner adds travels with the damage of each shot.
class DataMissile : public Object {
public:
  /// `knockback` is the power of the weapon that fires it.
  explicit DataMissile(Ref<MissileMaster> master, int32_t knockback = 0);

  const Ref<MissileMaster>& Master() const { return _master; }
  E_MissileLogicType MissileType() const { return _missileType; }
  E_MissileSpawnPosition SpawnPositionType() const { return _spawnPositionType; }
  const std::string& Prefab() const { return _prefab; }

  /// Drawn anew at each call.
  int32_t SpeedStart() const;
  int32_t SpeedAccel() const { return _master->SpeedAccel; }
  float SpeedAccelStartDelay() const { return _master->SpeedAccelStartDelay; }
  int32_t SpeedLimitMin() const { return _master->LimitSpeedMin; }
  int32_t SpeedLimitMax() const { return _master->LimitSpeedMax; }
  const std::string& ObstacleCollisionEffect() const { return _master->ObstacleCollisionEffect; }
  const std::string& HitEffect() const { return _master->HitEffect; }
  const std::string& DestroyEffect() const { return _master->DestroyEffect; }
  const std::string& CreateEffect() const { return _master->CreateEffect; }
  const std::string& DestroyMissileScriptId() const { return _master->DestroyMissileScript; }
  int32_t GuideAngle() const { return _master->GuideAngle; }
  float GuideCurveSpeed() const { return _master->GuideCurveSpeed; }
  int32_t AddCritical() const { return _master->AddCritical; }
  bool IgnoreChildSpawn() const { return _master->IgnoreChildSpawn == 1; }
  bool IgnoreMissileBlocker() const { return _master->IgnoreMissileBlocker == 1; }

  /// The factor on the damage of each shot.
  float SkillRate() const { return float(_master->SkillRate) * 0.001f; }
  /// A power that the row forces counts before the weapon's.
  int32_t Knockback() const;
  const List<Ref<DataMissileSkill>>& SelfMissileSkills() const { return _selfMissileSkills; }

private:
  void AddMissileSkill(const std::string& id);

  Ref<MissileMaster> _master;
  E_MissileLogicType _missileType;
  E_MissileSpawnPosition _spawnPositionType;
  std::string _prefab;
  List<Ref<DataMissileSkill>> _selfMissileSkills;
  int32_t _knockback;
};

struct DataMissileExtension {
  static std::string GetPrefabPath(const Ref<DataMissile>& missile);
};

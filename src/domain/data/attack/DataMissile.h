#pragma once
#include <string>

#include "engine/core/List.h"
#include "master/attack/MissileMaster.h"
#include "master/define/AttackEnums.h"

class DataMissileSkill;
class DataMonsterDamageBonus;

/// One kind of projectile: its row, its own modifiers, and what its owner has handed in.
class DataMissile : public Object {
public:
  enum class E_AttackType : int32_t { Normal, Skill, ChargeSkill };

  explicit DataMissile(Ref<MissileMaster> master);

  const Ref<MissileMaster>& Master() const { return _master; }
  E_MissileLogicType MissileType() const { return _missileType; }
  E_MissileSpawnPosition SpawnPositionType() const { return _spawnPositionType; }
  const std::string& Prefab() const { return _prefab; }
  void SetPrefab(std::string prefab) { _prefab = std::move(prefab); }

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
  float SkillRate() const { return float(_master->SkillRate) * 0.001f * _customAttackRate; }
  float CustomAttackRate() const { return _customAttackRate; }
  void SetCustomAttackRate(float rate) { _customAttackRate = rate; }
  E_AttackType AttackType() const { return _attackType; }
  void SetAttackType(E_AttackType type) { _attackType = type; }
  /// A power that the row forces counts before the owner's.
  int32_t Knockback() const;
  void SetKnockback(int32_t power);

  const List<Ref<DataMissileSkill>>& SelfMissileSkills() const { return _selfMissileSkills; }
  void AddMissileSkill(const std::string& id);
  /// Null until the owner hands some in; the list stays shared with it.
  const List<Ref<DataMissileSkill>>& DataMissileSkillsFromExternal() const { return _externalSkills; }
  void ApplyMissileSkills(List<Ref<DataMissileSkill>> skills) { _externalSkills = std::move(skills); }
  const List<Ref<DataMonsterDamageBonus>>& DamageBonusListFromExternal() const { return _externalBonuses; }
  /// Takes a copy of the list.
  void ApplyMonsterBonus(const List<Ref<DataMonsterDamageBonus>>& bonuses);

private:
  Ref<MissileMaster> _master;
  E_MissileLogicType _missileType;
  E_MissileSpawnPosition _spawnPositionType;
  std::string _prefab;
  List<Ref<DataMissileSkill>> _selfMissileSkills, _externalSkills = nullptr;
  List<Ref<DataMonsterDamageBonus>> _externalBonuses;
  int32_t _knockback = 0;
  E_AttackType _attackType = E_AttackType::Normal;
  float _customAttackRate = 1;
};

struct DataMissileExtension {
  static std::string GetPrefabPath(const Ref<DataMissile>& missile);
};

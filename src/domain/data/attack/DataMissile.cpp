/*
 * Reads the kind, spawn position and prefab of a projectile from its row once, and collects the
 * modifiers of its two property keys in that order. Start speed and knockback are worked out at
 * each call.
 */
#include "domain/data/attack/DataMissile.h"

#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "engine/core/Random.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_MissileLogicType.h"
#include "master/define/Path.h"

DataMissile::DataMissile(Ref<MissileMaster> master, int32_t knockback)
    : _master(std::move(master)),
      _missileType(ParseEnum<E_MissileLogicType>(_master->BulletType)),
      _spawnPositionType(ParseEnum<E_MissileSpawnPosition>(_master->SpawnPosition)),
      _prefab(_master->Prefab),
      _knockback(knockback) {
  AddMissileSkill(_master->MissileProperty1);
  AddMissileSkill(_master->MissileProperty2);
}

int32_t DataMissile::SpeedStart() const {
  // Equal bounds return at once, so a fixed speed takes no draw from the shared generator.
  int32_t min = _master->SpeedStartMin, max = _master->SpeedStartMax;
  return min == max ? min : Random::Shared().Range(min, max);
}

int32_t DataMissile::Knockback() const {
  // With a rate of 500, a weapon power of 200 gives 100; a forced power of 300 gives 150 whatever
  // the weapon.
  return PerMille(_master->KnockbackRate, _master->ForceKnockBack >= 1 ? _master->ForceKnockBack : _knockback);
}

void DataMissile::AddMissileSkill(const std::string& id) {
  if (!id.empty()) _selfMissileSkills.AddRange(DataMissileSkillGroup(id, 1, 0).Skills());
}

std::string DataMissileExtension::GetPrefabPath(const Ref<DataMissile>& missile) {
  return Path::RES_MISSILE + missile->Prefab();
}

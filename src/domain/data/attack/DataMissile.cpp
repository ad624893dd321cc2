#include "domain/data/attack/DataMissile.h"

#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "engine/core/Random.h"
#include "master/define/Path.h"

DataMissile::DataMissile(Ref<MissileMaster> master)
    : _master(std::move(master)),
      _missileType(ParseEnum<E_MissileLogicType>(_master->BulletType)),
      _spawnPositionType(ParseEnum<E_MissileSpawnPosition>(_master->SpawnPosition)),
      _prefab(_master->Prefab) {
  AddMissileSkill(_master->MissileProperty1);
  AddMissileSkill(_master->MissileProperty2);
}

int32_t DataMissile::SpeedStart() const {
  int32_t min = _master->SpeedStartMin, max = _master->SpeedStartMax;
  return min == max ? min : Random::Shared().Range(min, max);
}

int32_t DataMissile::Knockback() const {
  return _master->ForceKnockBack >= 1 ? PerMille(_master->KnockbackRate, _master->ForceKnockBack) : _knockback;
}

void DataMissile::SetKnockback(int32_t power) { _knockback = PerMille(_master->KnockbackRate, power); }

void DataMissile::AddMissileSkill(const std::string& id) {
  if (!id.empty()) _selfMissileSkills.AddRange(DataMissileSkillGroup(id, 1, 0).Skills());
}

void DataMissile::ApplyMonsterBonus(const List<Ref<DataMonsterDamageBonus>>& bonuses) {
  _externalBonuses = bonuses.Copy();
}

std::string DataMissileExtension::GetPrefabPath(const Ref<DataMissile>& missile) {
  return Path::RES_MISSILE + missile->Prefab();
}

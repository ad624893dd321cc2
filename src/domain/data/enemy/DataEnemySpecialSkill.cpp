/*
 * Wraps one row of the special skill table, with its type parsed once at construction.
 */
#include "domain/data/enemy/DataEnemySpecialSkill.h"

#include "master/define/E_EnemySpecialSkill.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/text/Localize.h"

// The row must not be null. The type is read from `_master`, which is declared first and so
// already holds the moved row.
DataEnemySpecialSkill::DataEnemySpecialSkill(Ref<EnemySpecialSkillMaster> master)
    : _master(std::move(master)), _specialType(ParseEnum<E_EnemySpecialSkill>(_master->SkillType)) {}

Ref<DataEnemySpecialSkill> DataEnemySpecialSkill::TryCreate(const std::string& key) {
  auto row = key.empty() ? nullptr : EnemySpecialSkillMaster::Get(key);
  return row ? New<DataEnemySpecialSkill>(row) : nullptr;
}

std::string DataEnemySpecialSkill::Name() const {
  return _master->NameKey.empty() ? "" : Localize::Get(_master->NameKey);
}

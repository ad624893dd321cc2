/*
 * Looks up the reinforcement rows of one key, draws one by weight, and turns a drawn row into its
 * special skills.
 */
#include "domain/data/enemy/DataEnemyReinforce.h"

#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "framework/util/SharedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/stage/EnemyReinforceMaster.h"

DataEnemyReinforce::DataEnemyReinforce(const std::string& key, int32_t seed)
    : _masters(EnemyReinforceMaster::By<&EnemyReinforceMaster::Key>(key)), _random(SharedRandom::OrSeeded(seed)) {}

Ref<EnemyReinforceMaster> DataEnemyReinforce::Pick() {
  return PickByWeight(_masters, &EnemyReinforceMaster::ProbWeight, *_random);
}

DataEnemyReinforceEntity::DataEnemyReinforceEntity(Ref<EnemyReinforceMaster> master) : _master(std::move(master)) {
  if (!_master) return;
  // Columns that are empty or name no row are skipped, so a skill's place in the list need not
  // match its column.
  for (auto* key : {&_master->SpecialSkill1, &_master->SpecialSkill2, &_master->SpecialSkill3}) {
    if (auto skill = DataEnemySpecialSkill::TryCreate(*key)) _specialSkills.Add(skill);
  }
}

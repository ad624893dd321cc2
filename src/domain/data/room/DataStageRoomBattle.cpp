/*
 * Builds the enemies of one stage and hands them to its waves. The constructor makes the enemies
 * of the monster columns and the special ones first, and only then the waves, which receive the
 * room itself. GetMonster puts the world's factors on each enemy, and for bosses the stage's too.
 * ResetWave can run again later, but it replaces the wave manager alone and does not build the
 * room's enemy lists anew.
 */
#include "domain/data/room/DataStageRoomBattle.h"

#include <algorithm>

#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/enemy/StageMasterExtension.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "framework/util/MathUtility.h"
#include "master/ProjectUtil.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

// Neither row may be null. `_elites` reads `_world` and not the parameter, which has been moved
// from by then; this relies on `_world` being declared before `_elites`.
DataStageRoomBattle::DataStageRoomBattle(Ref<StageBattleMaster> master, Ref<WorldMaster> world, Levels levels,
                                         int32_t place)
    : _master(std::move(master)),
      _world(std::move(world)),
      _levels(levels),
      _stageIndex(place),
      _elites(New<DataEnemyReinforce>(_world->ReinforceId, 0)) {
  for (auto* column : StageMasterExtension::MonsterColumns(*_master)) {
    // A null is added as well, so that an enemy's position still matches its column.
    _enemies.Add(GetMonster(SplitMonsterByStageIndex(*column), 1));
  }
  AddSpecialEnemies();
  ResetWave();
  _specialEnemies.RemoveIf([](auto& enemy) { return !enemy; });
}

void DataStageRoomBattle::AddSpecialEnemies() {
  auto enemies = ProjectUtil::GetStringToSplitValue(_master->SpMon, '/');
  auto reinforcements = ProjectUtil::GetStringToSplitValue(_master->SpMonR, '/');
  for (int32_t i = 0; i < enemies.Count(); ++i) {
    _specialEnemies.Add(GetMonster(enemies[i], 1));
    // The two columns are matched by position: with "a/b" and "r", a gets r and b gets null.
    // "None" gives null too, which lets an entry in the middle go without.
    bool isReinforced = i < reinforcements.Count() && reinforcements[i] != "None";
    _specialReinforce.Add(isReinforced ? New<DataEnemyReinforce>(reinforcements[i], i) : nullptr);
  }
}

const std::string& DataStageRoomBattle::StagePrefab() const { return _master->StagePrefab; }

int32_t DataStageRoomBattle::FocusCameraDistance() const {
  float rate = GlobalConfigMaster::GetFloat(E_GlobalConfig::CameraOutFocusRate);
  return RoundEven(float(_master->FocusCameraDistance) * rate);
}

void DataStageRoomBattle::ResetWave() {
  _wave = New<DataStagwWaveGroupManager>(_master->World, _master->StageWaveKey);
  _wave->Initialize(*this);
}

void DataStageRoomBattle::SetBossReinforce(Ref<DataEnemyReinforceEntity> reinforce) {
  // Stored before the reset, since the new waves are handed this room and can read it from there.
  _bossReinforce = std::move(reinforce);
  ResetWave();
}

Ref<EnemyReinforceMaster> DataStageRoomBattle::PickElite(DataEnemyReinforce& ofWave) const {
  // A wave that does not draw its elites gets a chance of 0. The roll is then skipped and the
  // wave's own set picks.
  const int32_t chance = ofWave.IsChoice() ? _world->ReinforceProb : 0;
  return (chance > 0 && Random::Shared().Chance(chance) ? *_elites : ofWave).Pick();
}

bool DataStageRoomBattle::HasKillTarget() const { return _master->TargetMonsterKill >= 1; }

int32_t DataStageRoomBattle::KillsToWin() const {
  // With a target of 30, 12 earlier kills leave 18 and 45 leave 1. The lower bound also keeps a
  // nearly won stage apart from one without a target, which gives 0.
  return HasKillTarget() ? std::max(_master->TargetMonsterKill - _earlierKills, 1) : 0;
}

Ref<DataCharacterEnemy> DataStageRoomBattle::GetMonster(const std::string& monsterId, int32_t level) const {
  auto enemy = StageMasterExtension::GetMonster(monsterId, level);
  if (!enemy) return nullptr;
  if (enemy->Grade() != E_EnemyGrade::Boss) {
    enemy->SetWorldStatus(_world->HpRate, _world->AttackRate);
    return enemy;
  }
  // A stage rate of 0 or less leaves the world's rate as it is. A positive one is combined with
  // the world's, and 1000 is used where the world has no positive rate.
  const auto rateOf = [](int32_t world, int32_t stage) {
    return stage > 0 ? PerMille(stage, world > 0 ? world : 1000) : world;
  };
  enemy->SetWorldStatus(rateOf(_world->BossHpRate, _master->BossHp),
                        rateOf(_world->BossAttackRate, _master->BossAttack));
  return enemy;
}

std::string DataStageRoomBattle::SplitMonsterByStageIndex(const std::string& monster) const {
  auto keys = ProjectUtil::GetStringToSplitValue(monster, '/');
  // Places count from 1 and the keys repeat: with "a/b/c", place 1 takes a, place 3 takes c and
  // place 5 takes b. A single key is returned as it came.
  return keys.size() < 2 ? monster : keys[MathUtility::Repeat(_stageIndex - 1, keys.Count())];
}

DataStageRoomBattle::SpecialMonster DataStageRoomBattle::GetSpecialMonster() {
  if (_specialEnemies.empty()) return {};
  // The index can be set from outside, so one past the end starts over at 0. Of three enemies,
  // index 2 hands out the last and stores 0 for the next call.
  int32_t index = _specialMonsterIndex < _specialEnemies.Count() ? _specialMonsterIndex : 0;
  _specialMonsterIndex = (index + 1) % _specialEnemies.Count();
  return {_specialEnemies[index], index < _specialReinforce.Count() ? _specialReinforce[index] : nullptr};
}

void DataStageRoomBattle::AddRandomMonster(const List<Ref<DataRandomMonsterEntity>>& list, const std::string& monster,
                                           int32_t prob, int32_t level) {
  // Goes past the room's GetMonster, so the world's factors are not applied here. A key that names
  // no enemy adds no entry.
  auto enemy = StageMasterExtension::GetMonster(monster, level);
  if (!enemy) return;
  auto entry = New<DataRandomMonsterEntity>();
  entry->Enemy = enemy;
  entry->Random = prob;
  list.Add(entry);
}

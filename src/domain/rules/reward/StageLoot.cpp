/*
 * Rolls the chests and items that beaten enemies leave, by the rows and tables of the stage's
 * world. `ChestsOf` and `DropOf` are two separate rolls for one enemy, and a boss may give from
 * both; `OfVictory` adds them up over the waves. Each call rolls anew, so an enemy should be asked
 * once. The world is held by reference and must outlive this object.
 */
#include "domain/rules/reward/StageLoot.h"

#include "domain/data/drop/DataRandomRule.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"

List<Ref<UserTreasureEntity>> StageLoot::ChestsOf(const DataCharacterEnemy& enemy) const {
  // Tested first, so a boss that is also reinforced gives a boss's chests alone.
  if (enemy.Grade() == E_EnemyGrade::Boss) return ChestsOfBoss(enemy.IsLastBoss());
  if (!enemy.IsReinforce()) return {};

  // On the parking stage of the normal world a reinforced enemy gives chests only by chance, but
  // then as many as the boss rule says. Elsewhere it gives a single roll, with no chance before
  // it.
  const bool isIdle = _world.WorldType() == E_WorldType::Normal && _world.IsParkingStage();
  if (isIdle && !Random::Shared().Chance(GlobalConfigMaster::GetInt(E_GlobalConfig::ReinforceEnemyTreasureProb)))
    return {};
  return TreasureGenerateSystem::GenerateByGroupId(_world.Master()->ReinforceTreasureGroupKey,
                                                   isIdle ? ChestCount("BossTreasure") : 1);
}

List<Ref<UserTreasureEntity>> StageLoot::ChestsOfBoss(bool isLast) const {
  const WorldMaster& row = *_world.Master();
  // In the farming dungeon every boss gives chests, the last one from the boss group and the
  // others from the base group. In other worlds only the last boss does, and in a raid none.
  if (_world.WorldType() == E_WorldType::FarmingDungeon) {
    return isLast
               ? TreasureGenerateSystem::GenerateByGroupId(row.BossTreasureGroupKey, ChestCount("FarmingDungeonBoss"))
               : TreasureGenerateSystem::GenerateByGroupId(row.BaseTreasureGroupKey,
                                                           ChestCount("FarmingDungeonTreasure"));
  }
  if (!isLast || _world.WorldType() == E_WorldType::Raid) return {};

  const bool isFirstEver = PlaySession::CurrentUser()->BestRecordStageTotal() <= 1;
  const int32_t bonus = PlaySession::CurrentHero()->DataCharacter()->BossEquipDrop();
  // `bonus` counts in thousandths and the comparison adds 0 or 1: at 50, about one boss in twenty
  // gives an extra chest.
  return TreasureGenerateSystem::GenerateByGroupId(
      isFirstEver ? GlobalConfigMaster::GetInt(E_GlobalConfig::FirstBossTreasureGroupId) : row.BossTreasureGroupKey,
      ChestCount("BossTreasure") + (Random::Shared().Range(0, 1000) < bonus));
}

int32_t StageLoot::ChestCount(const char* rule) const {
  return DataRandomRule(rule).ChoiceCount(_world.Master()->BossTreasureMin, _world.Master()->BossTreasureMax);
}

DataDrop::DropResult StageLoot::DropOf(const DataCharacterEnemy& enemy) const {
  if (enemy.Grade() != E_EnemyGrade::Boss) return {};
  const Ref<DataDrop>& table = enemy.IsLastBoss() ? _world.LastDrop() : _world.Drop();
  // A world may have no table for this boss, which then drops nothing.
  return table ? table->Drop() : DataDrop::DropResult();
}

List<Ref<DataRewardItem>> StageLoot::OfVictory() const {
  DataDrop::DropResult all;
  for (auto& wave : _world.DataStageBattle()->Wave()->GetRemainWaves()) {
    for (auto& enemy : wave->Enemies()) {
      all.Treasures.AddRange(ChestsOf(*enemy));
      auto [treasures, items] = DropOf(*enemy);
      all.Treasures.AddRange(treasures);
      all.Items.AddRange(items);
    }
  }
  // Turned into rewards once, after the last enemy, from the chests and items of all waves
  // together.
  return all.ToRewards();
}

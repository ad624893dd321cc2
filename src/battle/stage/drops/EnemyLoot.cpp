#include "battle/stage/drops/EnemyLoot.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/drop/DataBattleFieldDrop.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/drop/DataRandomRule.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

namespace {

BattleManager& LootBattle() { return *BattleManager::Instance(); }
Handle<GoCharacterHero> Looter() { return LootBattle().PlayerManager()->ControlHero(); }
bool Rolls(int32_t thousandths) { return Random::Shared().Chance(thousandths); }

bool PaysCoins(const DataWorld& world) {
  if (world.WorldType() == E_WorldType::League) return false;
  if (world.WorldType() != E_WorldType::Normal || !world.IsParkingStage()) return true;
  return LootBattle().SceneParam()->UserModel->LastDifficulty() < 1 ||
         GlobalConfigMaster::GetInt(E_GlobalConfig::BattleDifficultyNoCoinDrop, 1) == 0;
}

void DropTreasure(Vec3 position, int32_t groupKey, int32_t count) {
  if (groupKey == 0 || count == 0 || LootBattle().PlayerManager()->IsAllDie()) return;
  for (auto& treasure : TreasureGenerateSystem::GenerateByGroupId(groupKey, count)) {
    LootBattle().FieldDrop()->DropTreasureAsync(position, treasure).Forget();
  }
}

/// Between the world's least and most, not yet rounded.
float TreasuresByRule(const std::string& rule, const WorldMaster& world) {
  float share = DataCharacterExtension::ConvertIntToRate(New<DataRandomRule>(rule)->ChoiceValue());
  return Lerp(float(world.BossTreasureMin), float(world.BossTreasureMax), share);
}

void WorldBossDrop(Vec3 position, const Ref<DataDrop>& table) {
  if (LootBattle().IsBossRushMode() || !table) return;
  auto [drops, items] = table->Drop();
  for (auto& item : items) {
    auto treasure = New<UserTreasureEntity>();
    treasure->ItemId = item->ItemId();
    treasure->ItemType = int32_t(item->ItemType());
    treasure->ItemValue = int32_t(item->ItemValue());
    drops.Add(treasure);
  }
  auto ring = LootBattle().Util()->GetCirclePosition(position, 5, 1.2f);
  for (int32_t i = 0; i < drops.Count(); ++i) {
    Vec3 place = i == 0 ? position : ring[Random::Shared().Range(0, ring.Count())];
    LootBattle().FieldDrop()->DropTreasureAsync(place, drops[i]).Forget();
  }
}

void DropLastBossTreasure(Vec3 position, const WorldMaster& world) {
  float count = TreasuresByRule("BossTreasure", world);
  int32_t bonus = Looter() ? Looter()->DataHero()->BossEquipDrop() : 0;
  if (bonus > 0 && Random::Shared().Range(0, 1000) < bonus) count += 1;
  bool isFirstBoss = LootBattle().SceneParam()->UserModel->BestRecordStageTotal() <= 1;
  int32_t group = isFirstBoss ? GlobalConfigMaster::GetInt(E_GlobalConfig::FirstBossTreasureGroupId, 6001)
                              : world.BossTreasureGroupKey;
  DropTreasure(position, group, RoundEven(count));
}

void DropOfBoss(const EnemyLoot::Kill& kill, const DataWorld& world) {
  auto& row = *world.Master();
  bool isLast = kill.Enemy->IsLastBoss();
  if (world.WorldType() == E_WorldType::FarmingDungeon) {
    float count = TreasuresByRule(isLast ? "FarmingDungeonBoss" : "FarmingDungeonTreasure", row);
    DropTreasure(kill.Position, isLast ? row.BossTreasureGroupKey : row.BaseTreasureGroupKey, RoundEven(count));
  } else if (isLast && world.WorldType() != E_WorldType::Raid) {
    DropLastBossTreasure(kill.Position, row);
  }
  WorldBossDrop(kill.Position, isLast ? world.LastDrop() : world.Drop());
}

void DropOfMonster(const EnemyLoot::Kill& kill, const DataWorld& world) {
  auto& row = *world.Master();
  int32_t every = GlobalConfigMaster::GetInt(E_GlobalConfig::CheckWorldDropKillCount, 10);
  if (world.IsNormalSurvivorStage() && every != 0 && kill.Number % every == 0) {
    if (Rolls(world.WorldDropProb())) DropTreasure(kill.Position, row.BaseTreasureGroupKey, 1);
    if (world.CoinDropProb() > 0 && Rolls(world.CoinDropProb()))
      DropTreasure(kill.Position, row.TreasureCoinGroupKey, 1);
  }
  if (kill.Enemy->IsReinforce()) DropTreasure(kill.Position, row.ReinforceTreasureGroupKey, 1);
}

void DropOnIdleStage(const EnemyLoot::Kill& kill, const WorldMaster& world) {
  if (!kill.Enemy->IsReinforce()) return;
  if (!Rolls(GlobalConfigMaster::GetInt(E_GlobalConfig::ReinforceEnemyTreasureProb, 500))) return;
  DropTreasure(kill.Position, world.ReinforceTreasureGroupKey, RoundEven(TreasuresByRule("BossTreasure", world)));
}

}  // namespace

EnemyLoot::EnemyLoot() = default;
EnemyLoot::~EnemyLoot() = default;

int32_t EnemyLoot::CoinCount(const DataCharacterEnemy& enemy) {
  auto& world = *LootBattle().DataWorld();
  if (world.WorldType() == E_WorldType::Defence) return enemy.Master()->Def;
  if (world.WorldType() != E_WorldType::Normal || !Looter()) return enemy.DropCount();

  auto& hero = *Looter()->DataHero();
  int32_t rate = world.IsBossStage() ? hero.ExpDrop() : hero.CoinDrop();
  if (rate >= 1000) return enemy.DropCount() * (rate / 1000) + Rolls(rate % 1000);
  int32_t count = 0;
  for (int32_t i = 0; i < enemy.DropCount(); ++i) count += Rolls(rate);
  return count;
}

bool EnemyLoot::IsFoughtToTheEnd(const DataWorld& world) {
  return world.WorldType() != E_WorldType::Normal || world.IsBossStage();
}

void EnemyLoot::BeginStage(const DataWorld& world) {
  _battleFieldDrop = New<DataBattleFieldDrop>(world.DataStageBattle()->Master()->BattleFieldDropKey);
}

void EnemyLoot::Drop(const Kill& kill) {
  auto& world = *LootBattle().DataWorld();
  if (PaysCoins(world)) {
    for (int32_t i = 0; i < kill.Coins; ++i) LootBattle().FieldDrop()->DropCoin(kill.Position);
  }
  DropPickUp(kill.Position);

  if (!IsFoughtToTheEnd(world)) return DropOnIdleStage(kill, *world.Master());
  if (kill.Enemy->Grade() == E_EnemyGrade::Boss) return DropOfBoss(kill, world);
  if (world.WorldType() == E_WorldType::NoDieBoss) return DropNoDieTreasure(kill, world);
  DropOfMonster(kill, world);
}

void EnemyLoot::DropPickUp(Vec3 position) {
  if (!_battleFieldDrop || !Looter()) return;
  float hpRate = float(Looter()->CurrentHp()) / float(Looter()->Status()->MaxHp());
  if (!_battleFieldDrop->IsDropCheck(hpRate)) return;
  auto row = _battleFieldDrop->Drop(hpRate);
  auto item = row ? DataBattleFieldDrop::ConvertItem(row) : nullptr;
  if (!item) return;
  auto type = DataBattleFieldDrop::ConvertType(item);
  bool ignoreMagnet = type != E_BattleFieldDropType::BigCoin && type != E_BattleFieldDropType::Item;
  LootBattle().FieldDrop()->DropBattleFieldItemAsync(position, item->ItemId(), ignoreMagnet).Forget();
}

void EnemyLoot::DropNoDieTreasure(const Kill& kill, const DataWorld& world) {
  int32_t every = GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieCheckDropKillCount, 0);
  if (every > 0 && kill.Number % every != 0) return;
  if (!Rolls(world.WorldDropProb())) return;
  if (_noDieTreasureCount >= GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieTreasureMaxCount, 30)) return;
  DropTreasure(kill.Position, world.Master()->BaseTreasureGroupKey, 1);
  ++_noDieTreasureCount;
}

/*
 * Works out what a kill leaves and passes it to the field drop manager, which does the placing.
 * Drop handles coins, a pick-up and treasures in turn, each under its own conditions; the number
 * of coins comes ready in the Kill, while the rest is rolled on the spot. BeginStage has to run
 * first, since without its table no pick-up falls.
 */
#include "battle/stage/drops/EnemyLoot.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/drop/DataBattleFieldDrop.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/rules/reward/StageLoot.h"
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

// A value of 250 succeeds one time in four.
bool Rolls(int32_t thousandths) { return Random::Shared().Chance(thousandths); }

// Wraps an item reward as a treasure, so that it can share the list and the way to the field with
// the chests. The type is kept, as the drop manager tells items from chests by it.
Ref<UserTreasureEntity> AsTreasure(const Ref<DataRewardItem>& item) {
  auto treasure = New<UserTreasureEntity>();
  treasure->ItemId = item->ItemId();
  treasure->ItemType = int32_t(item->ItemType());
  treasure->ItemValue = int32_t(item->ItemValue());
  return treasure;
}

}  // namespace

EnemyLoot::EnemyLoot() : _battle(BattleManager::Instance()) {}
EnemyLoot::~EnemyLoot() = default;

int32_t EnemyLoot::CoinCount(const DataCharacterEnemy& enemy) const {
  auto& world = *_battle->DataWorld();
  auto looter = _battle->PlayerManager()->ControlHero();
  // Here the master's Def serves as the number of coins, and neither DropCount nor the hero's
  // rates play a part.
  if (world.WorldType() == E_WorldType::Defence) return enemy.Master()->Def;
  if (world.WorldType() != E_WorldType::Normal || !looter) return enemy.DropCount();

  int32_t rate = world.IsBossStage() ? looter->DataHero()->ExpDrop() : looter->DataHero()->CoinDrop();
  // The whole thousands multiply the count, and the remainder is one roll for the enemy as a
  // whole. A rate of 2300 with a DropCount of 2 gives 4 coins, and a fifth with a chance of 30%.
  if (rate >= 1000) return enemy.DropCount() * (rate / 1000) + Rolls(rate % 1000);
  int32_t count = 0;
  // Below 1000 each coin is rolled by itself: a rate of 400 with a DropCount of 5 gives 0 to 5
  // coins, 2 on average.
  for (int32_t i = 0; i < enemy.DropCount(); ++i) count += Rolls(rate);
  return count;
}

void EnemyLoot::BeginStage(const DataWorld& world) {
  _battleFieldDrop = New<DataBattleFieldDrop>(world.DataStageBattle()->Master()->BattleFieldDropKey);
}

void EnemyLoot::Drop(const Kill& kill) {
  if (kill.Enemy->IsEventMonster()) return;  // or it would pay to let a summoner live
  if (PaysCoins()) {
    for (int32_t i = 0; i < kill.Coins; ++i) _battle->FieldDrop()->DropCoin(kill.Position);
  }
  DropPickUp(kill.Position);
  // With all heroes down the treasures aren't even rolled, though coins have fallen as usual.
  if (!_battle->PlayerManager()->IsAllDie()) DropTreasures(kill.Position, TreasuresOf(kill));
}

bool EnemyLoot::PaysCoins() const {
  auto& world = *_battle->DataWorld();
  if (world.WorldType() == E_WorldType::League) return false;
  if (!Ascension::PaysCoins()) return false;
  if (world.WorldType() != E_WorldType::Normal || !world.IsParkingStage()) return true;
  // Reached only for parking stages of the normal world: they pay below difficulty 1, or at any
  // difficulty while the config value is 0.
  return _battle->SceneParam()->UserModel->LastDifficulty() < 1 ||
         GlobalConfigMaster::GetInt(E_GlobalConfig::BattleDifficultyNoCoinDrop) == 0;
}

void EnemyLoot::DropPickUp(Vec3 position) {
  auto looter = _battle->PlayerManager()->ControlHero();
  if (!_battleFieldDrop || !looter) return;
  // Both sides are made floats first, or the division would drop the fraction: 30 of 120 gives
  // 0.25, not 0.
  float hpRate = float(looter->CurrentHp()) / float(looter->Status()->MaxHp());
  if (!_battleFieldDrop->IsDropCheck(hpRate)) return;
  auto row = _battleFieldDrop->Drop(hpRate);
  auto item = row ? DataBattleFieldDrop::ConvertItem(row) : nullptr;
  if (item) _battle->FieldDrop()->DropBattleFieldItemAsync(position, item->ItemId()).Forget();
}

// Chests of the enemy come for any grade. Then a lesser enemy adds what is found by the way, and a
// boss adds his own drop, except in the boss rush. A given-up ascension yields nothing at all.
EnemyLoot::Treasures EnemyLoot::TreasuresOf(const Kill& kill) {
  if (OpenAscension::Find().IsGivenUp) return {};
  const StageLoot loot(*_battle->DataWorld());
  Treasures treasures = loot.ChestsOf(*kill.Enemy);
  if (kill.Enemy->Grade() != E_EnemyGrade::Boss) {
    treasures.AddRange(FoundByTheWay(kill.Number));
  } else if (!_battle->IsBossRushMode()) {
    auto [chests, items] = loot.DropOf(*kill.Enemy);
    treasures.AddRange(chests);
    treasures.AddRange(items.Select(AsTreasure));
  }
  return treasures;
}

EnemyLoot::Treasures EnemyLoot::FoundByTheWay(int32_t killNumber) {
  auto& world = *_battle->DataWorld();
  const WorldMaster& row = *world.Master();
  Treasures found;
  // A chance of 0 or less skips the roll, and a success adds one draw from the group to `found`.
  auto roll = [&](int32_t chance, int32_t group) {
    if (chance > 0 && Rolls(chance)) found.AddRange(TreasureGenerateSystem::GenerateByGroupId(group, 1));
  };
  if (world.WorldType() == E_WorldType::NoDieBoss) {
    int32_t every = GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieCheckDropKillCount);
    // With 10, kills 10, 20 and so on go on to the roll. With 0 every kill does, and the test
    // before it keeps the remainder from dividing by zero.
    if (every > 0 && killNumber % every != 0) return found;
    if (_noDieTreasureCount >= GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieTreasureMaxCount)) return found;
    roll(world.WorldDropProb(), row.BaseTreasureGroupKey);
    // Adds what was really found, so a failed roll uses up nothing of the maximum.
    _noDieTreasureCount += found.Count();
  } else if (world.IsNormalSurvivorStage()) {
    int32_t every = GlobalConfigMaster::GetInt(E_GlobalConfig::CheckWorldDropKillCount);
    // Unlike in the branch above, 0 switches these drops off.
    if (every == 0 || killNumber % every != 0) return found;
    roll(world.WorldDropProb(), row.BaseTreasureGroupKey);
    // Independent of the roll before it: one kill can bring both treasures, or neither.
    roll(world.CoinDropProb(), row.TreasureCoinGroupKey);
  }
  return found;
}

/// Each has a place of its own, or their names would cover each other.
void EnemyLoot::DropTreasures(Vec3 position, const Treasures& treasures) {
  if (treasures.empty()) return;
  // The first treasure lies in the middle and the others around it. Three treasures take the
  // middle and two points of a ring of 5; eight ask for a ring of 7. The remainder below keeps the
  // index within the ring if it has fewer points.
  auto ring = _battle->Util()->GetCirclePosition(position, std::max(treasures.Count() - 1, 5), 1.2f);
  for (int32_t i = 0; i < treasures.Count(); ++i) {
    Vec3 place = i == 0 ? position : ring[(i - 1) % ring.Count()];
    _battle->FieldDrop()->DropTreasureAsync(place, treasures[i]).Forget();
  }
}

/*
 * Makes the room for each kind of battle: picks a stage row, settles the range of monster levels
 * and, where the mode asks for it, changes the bosses afterwards. The constructors of DataWorld
 * and its switches between idle and boss stage call these methods once the row and the stage
 * number are set. MakeRoom is the common last step, so a room is initialized before its waves are
 * searched for bosses.
 */
#include <algorithm>

#include "base/App.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/data/DataError.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "master/mode/RaidMaster.h"
#include "master/stage/StageBattleMaster.h"

namespace {
using StageRows = List<Ref<StageBattleMaster>>;

/// A block may give only its first few stages, which then take turns.
constexpr int32_t LastRepeatedStage = 4;

using RoomLevels = DataStageRoomBattle::Levels;

RoomLevels LevelsOf(const WorldMaster& row) { return {row.LevelMin, row.LevelMax}; }

Ref<DataStageRoomBattle> MakeRoom(const Ref<StageBattleMaster>& stage, const Ref<WorldMaster>& world, RoomLevels levels,
                                  int32_t place = 1) {
  auto room = New<DataStageRoomBattle>(stage, world, levels, place);
  room->Initialize();
  return room;
}

StageRows StagesOfWorld(int32_t world) { return StageBattleMaster::By<&StageBattleMaster::World>(world); }

Ref<StageBattleMaster> StageAt(const StageRows& stages, int32_t index) {
  return stages.Find([&](auto& row) { return row->Index == index; });
}

// A row made for this very place goes first. Otherwise the rows 1 to 4 take turns: with all four
// present, place 7 gives (7 - 1) % 4 = 2, the third of them. With fewer than two there is nothing
// to alternate and stage 1 is used, or null if that is missing too.
Ref<StageBattleMaster> BossStageAt(const StageRows& block, int32_t place) {
  if (auto own = StageAt(block, place)) return own;
  auto repeated = block.Where([](auto& row) { return row->Index >= 1 && row->Index <= LastRepeatedStage; });
  return repeated.size() >= 2 ? repeated[(place - 1) % repeated.Count()] : StageAt(block, 1);
}

// Throws on an empty list, since there would be nothing to draw from.
Ref<StageBattleMaster> RandomStageOf(int32_t world) {
  auto stages = StagesOfWorld(world);
  if (stages.empty()) throw DataError(Format("world {0} has no stage", world));
  return stages[Random::Shared().Range(0, stages.Count())];
}

/// A mode's own factor in thousandths counts in place of the world's; 0 leaves that.
void SetAttackRate(DataCharacterEnemy& boss, int32_t ofMode, const WorldMaster& world) {
  // SetWorldStatus takes both factors at once, so the world's factor for hit points is passed
  // along with the mode's attack.
  if (ofMode > 0) boss.SetWorldStatus(world.BossHpRate, ofMode);
}

/// The reaper is none.
List<Ref<DataCharacterEnemy>> BossesOf(const DataStageRoomBattle& room) {
  List<Ref<DataCharacterEnemy>> bosses;
  for (auto& wave : room.Wave()->GetWaves()) {
    bosses.AddRange(
        wave->Enemies().Where([](auto& enemy) { return enemy->Grade() == E_EnemyGrade::Boss && !enemy->IsReaper(); }));
  }
  return bosses;
}
}  // namespace

Ref<DataStageRoomBattle> DataWorld::CreateNormalStage(bool isParkingStage) const {
  // Place runs from 1 to 10: stage 23 has place 3, and stage 20 has place 10 instead of 0.
  int32_t place = _stageIndex % BlockSize == 0 ? BlockSize : _stageIndex % BlockSize;
  auto block = StagesOfWorld(World()).Where([&](auto& row) { return row->GroupId == _master->Index; });
  // Index 0 of a block is its idle stage, which all ten stages share.
  auto stage = isParkingStage ? StageAt(block, 0) : BossStageAt(block, place);
  return stage ? MakeRoom(stage, _master, LevelsOf(*_master), place) : nullptr;
}

/// Its monsters are one block behind the player.
Ref<DataStageRoomBattle> DataWorld::CreateLeagueStage(int32_t lastWorld, int32_t lastIndex) const {
  // From stage 25, in block 3, this takes block 2. In the first block there is none before it, so
  // the first block of the world before is used, and world 1 falls back on itself.
  auto levels = FindBlock(lastWorld, BlockOf(lastIndex) - 1);
  if (!levels) levels = FindBlock(std::max(lastWorld - 1, 1), 1);
  return MakeRoom(RandomStageOf(World()), _master, LevelsOf(*levels));
}

Ref<DataStageRoomBattle> DataWorld::CreateSpecialStage(int32_t levelMin, int32_t levelMax) const {
  RoomLevels levels = LevelsOf(*_master);
  // Each limit is replaced by itself; 0 keeps the one from the world's row.
  if (levelMin >= 1) levels.Min = levelMin;
  if (levelMax >= 1) levels.Max = levelMax;
  auto room = MakeRoom(RandomStageOf(World()), _master, levels);
  if (_worldType != E_WorldType::NoDieBoss) return room;

  // The rule is found by the row's index, and a missing one is an error, because the bosses would
  // otherwise keep the hit points of their level.
  auto rule = NoDieBossBattleMaster::Get(_master->Index);
  if (!rule) throw DataError(Format("there is no boss of level {0}", _master->Index));
  for (auto& boss : BossesOf(*room)) {
    // Full and remaining hit points are the same here, so the boss starts unhurt.
    boss->SetCustomHp(rule->BossHp, rule->BossHp);
    SetAttackRate(*boss, rule->BossAttackRate, *_master);
  }
  return room;
}

Ref<DataStageRoomBattle> DataWorld::CreateRaidStage(const DataRaidBattleRoom& raid, int32_t lastWorld,
                                                    int32_t lastStage) const {
  auto stage = StageAt(StagesOfWorld(World()), raid.StageIndex());
  // A stage number that the world does not have falls back on the last row of the whole stage
  // table.
  if (!stage) stage = StageBattleMaster::GetList().Last();

  int32_t level = raid.Level();
  // Outside a raid boss the monsters are held near the player's own strength. With a room of level
  // 80, a block that ends at 50 and an allowance of 10, they get level 60. Where no block is found
  // the room's level stays.
  if (auto own = raid.IsRaidBoss() ? nullptr : FindBlock(lastWorld, BlockOf(lastStage))) {
    level = std::min(level, own->LevelMax + GlobalConfigMaster::GetInt(E_GlobalConfig::RaidAdjustLevelAdd));
  }
  auto room = MakeRoom(stage, _master, {level, level});
  if (raid.Reinforce()) room->SetBossReinforce(raid.Reinforce());
  room->SetEarlierKills(raid.TotalKill());

  // All members wear the same bosses down, so their hit points go by the room's level and not by this player's.
  for (auto& boss : BossesOf(*room)) {
    int64_t hp = 0;
    if (raid.IsRaidBoss()) {
      auto& rule = *App::Raid()->CurrentRoomInfo()->Master();
      SetAttackRate(*boss, rule.BossAttackRate, *_master);
      hp = rule.BossHp;
    } else {
      // The room was made with the lowered level, so the boss is raised to the room's level before
      // its hit points are read. Read earlier, they would differ from member to member.
      boss->ApplyLevel(raid.Level());
      hp = boss->Hp();
    }
    // The first value is the full amount and the second what the members have left of it: 1000
    // with 300 damage done starts at 700.
    boss->SetCustomHp(hp, hp - raid.TotalBossDamage());
  }
  return room;
}

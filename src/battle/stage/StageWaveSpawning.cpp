/*
 * Brings the monsters of one wave onto the field and hands the survivors back to the wave.
 * SpawnMonster sets the level, lays out a ring of places and creates the enemies one after
 * another, while a SpawnAnimation for each figure runs beside the loop and starts its logic. The
 * stage can stop, be decided or be released during a wait, so the flags are read again afterwards.
 * The wave stays locked from before the first enemy until its survivors are known.
 */
#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IWaveMonster.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "framework/util/DisposeObject.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/stage/StageBattleMaster.h"

namespace {

/// In the first seconds of play nobody is announced.
constexpr float openingTime = 5;

/// One life of a figure, which may be over after any wait.
struct Spawned {
  Handle<GoCharacterEnemy> Figure;
  // Read from Figure as soon as the struct is filled, so Figure must stay declared first and must
  // not be null.
  int32_t Life = Figure->LifeNumber();
  // A figure that has taken up another life counts as gone here, even if it is up and fighting
  // again.
  bool IsAlive() const { return Figure && Figure->LifeNumber() == Life && !Figure->IsDie(); }
};

List<Handle<IWaveMonster>> SurvivorsOf(const std::vector<Spawned>& spawned) {
  List<Handle<IWaveMonster>> survivors;
  for (auto& enemy : spawned) {
    if (enemy.IsAlive()) survivors.Add(enemy.Figure);
  }
  return survivors;
}

}  // namespace

// Tells which waves the field limit may cut short. With a threshold of 10, a wave with a
// LimitCount of 10 isn't one of them, but 11 is.
bool StageWaveManager::IsNormalWave(const DataStageWave& wave) {
  return wave.IsUnlimited() ||
         wave.Master()->LimitCount > GlobalConfigMaster::GetInt(E_GlobalConfig::WaveMonsterCountStopLimitCount);
}

int32_t StageWaveManager::FieldLimit() const {
  auto& row = *_dataBattle->Master();
  return _enemyManager->IsExistBoss() ? row.MaxSpawnCountBoss : row.MaxSpawnCount;
}

// In worlds above 99 the level follows the clock, elsewhere the stage index. With levels 10 to 30,
// stage index 5 gives a share of 0.5 and level 20, as does half of the end time in the other case.
int32_t StageWaveManager::LevelAt(float playTime) const {
  bool growsWithTime = _dataBattle->Master()->World > 99;
  float share = growsWithTime ? playTime / EndTime() : float(_dataBattle->StageIndex()) / 10;
  return ToInt32(Lerp(float(_dataBattle->MinLevel()), float(_dataBattle->MaxLevel()), share));
}

// Asks for at least as many points as there are enemies. The radius is drawn once for the ring: a
// least distance of 8 gives 8 to 12.
List<Vec3> StageWaveManager::SpawnCircle(const DataStageWave& wave, Vec3 heroPosition) const {
  int32_t count = std::max(GlobalConfigMaster::GetInt(E_GlobalConfig::WaveCirclePositionCount), wave.Enemies().Count());
  auto& ground = *_stage->BackgroundManager();
  bool inTurn = _dataBattle->Master()->CustomValue == 1;
  Vec3 center = inTurn ? ground.GetWavePosition(_lastWaveIndex) : ground.GetWavePosition(heroPosition);
  float least = GlobalConfigMaster::GetFloat(E_GlobalConfig::WaveCirclePositionDistance);
  return _battle->Util()->GetCirclePosition(center, count, Random::Shared().Range(least, least * 1.5f));
}

Task<> StageWaveManager::SpawnMonster(Ref<DataStageWave> wave, float playTime, bool isFirstWave, bool isLastWave) {
  if (!wave) co_return;
  wave->ApplyLevel(LevelAt(playTime));
  auto hero = _battle ? _battle->PlayerManager()->ControlHero() : nullptr;
  if (!hero) co_return;

  auto positions = SpawnCircle(*wave, hero->GetNode().Position());
  // Read once for the whole wave: a boss who arrives in the middle of it changes the limit only
  // from the next wave on.
  int32_t maxSpawnCount = FieldLimit(), spawnDelay = wave->Master()->SpawnDelay;
  // Must come after SpawnCircle, which may pick its centre by the old index.
  ++_lastWaveIndex;

  // Also a wave that fails half way has had its turn: the stage would wait for a locked one for ever.
  std::vector<Spawned> spawned;
  wave->Lock(true);
  // Runs on every way out of the coroutine. The survivors are set before the lock opens, so an
  // unlocked wave already has its list; `spawned` is declared earlier and therefore still exists
  // here.
  DisposeObject finish(nullptr, [&] {
    wave->Active(SurvivorsOf(spawned));
    wave->Lock(false);
  });
  for (auto enemy : wave->Enemies()) {
    if (_stop || _isDecided) break;
    bool isBoss = enemy->Grade() == E_EnemyGrade::Boss;
    if (isBoss && isLastWave && _dataWorld->WorldType() != E_WorldType::Raid) co_await AnnounceBossAsync(playTime);
    if (_isReleased) break;

    // Drawn anew for each enemy, so two of them can get the same point.
    Vec3 position = positions[Random::Shared().Range(0, positions.Count())];
    auto data = enemy->Clone(true);
    auto figure = co_await _enemyManager->CreateEnemy(data, position);
    if (!figure) continue;
    spawned.push_back({figure});
    // Not awaited, so the countdown of one figure doesn't hold up the next. A delay of -1 shows
    // figures directly, 0 keeps the countdown, and both leave 120 ms between enemies.
    SpawnAnimation(data, figure, isFirstWave || _battle->PlayTime() < openingTime || spawnDelay < 0).Forget();

    // Checked after the spawn and with a strict comparison: at a limit of 50 the wave ends once 51
    // are counted. Waves with a delay below 1 aren't cut short.
    if (spawnDelay >= 1 && IsNormalWave(*wave) && _enemyManager->FieldEnemyCount() > maxSpawnCount) break;
    co_await DelayMs(spawnDelay < 1 ? 120 : spawnDelay);
    if (!_stop && enemy->IsReaper() && spawned.back().IsAlive()) figure->ForceHideHpBar();
  }
}

Task<> StageWaveManager::AnnounceBossAsync(float playTime) {
  _battle->SetPauseEvent(true);
  // Lifts the pause however the coroutine ends, provided that the battle is still there.
  DisposeObject resume(nullptr, [this] {
    if (_battle) _battle->SetPauseEvent(false);
  });
  bool warns = GlobalConfigMaster::GetInt(Format("ShowBossWarning_{0}", ToText(_dataWorld->WorldType())), 0) == 1;
  // Uses the play time handed in with the wave. At 5 seconds or less the warning is left out, but
  // the music still changes.
  if (warns && playTime > openingTime) co_await _battle->UI()->ShowBossWarning();
  const bool isOver = _stop || _isReleased;  // the hero may have fallen under the warning
  if (!isOver && _dataWorld->IsNormalSurvivorStage()) App::Sound()->PlayBGM(_dataWorld->BgmBoss());
}

Task<> StageWaveManager::SpawnAnimation(Ref<DataCharacterEnemy> enemy, Handle<GoCharacterEnemy> spawn, bool isDirect) {
  if (_stop) co_return;
  if (!enemy->IsReaper()) ++_spawnCount;
  if (auto hero = _battle->PlayerManager()->ControlHero()) spawn->LookAtDirect(hero->GetNode().Position());
  spawn->Idle();
  spawn->GetNode().SetActive(false);

  // Taken before the countdown, so that a figure which dies or is reused in that second isn't
  // started afterwards.
  Spawned life{spawn};
  Vec3 position = spawn->GetNode().Position();
  // A direct figure gets its effect and appears without a wait, others count down for a second,
  // and a boss who isn't direct appears at once with no effect.
  if (isDirect) {
    _battle->Util()->CreateEffectAsync("fx_spawncircle", position, 2).Forget();
  } else if (enemy->Grade() != E_EnemyGrade::Boss) {
    _battle->Util()->CreateEffectAsync("fx_spawncount", position + Up * 0.1f, 2).Forget();
    co_await DelayMs(1000);
  }
  if (_stop || !life.IsAlive()) co_return;
  spawn->GetNode().SetActive(true);
  spawn->StartLogicAsync().Forget();
}

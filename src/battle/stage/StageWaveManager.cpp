/*
 * Runs a stage's waves from a per-frame update and turns their end into one completion.
 * Initialize, CreateAsync and, with a save, MigrateWave come before Play. Play sends the reserved
 * waves, subscribes UpdateWaves and sleeps on _clearSignal; UpdateWaves sets that once the stage's
 * condition holds, and FinishAsync waits for the last enemies and reports. Deaths come in beside
 * this loop and may decide the stage through _isDecided. Since _stop and _isReleased can change
 * during a wait, they are looked at again afterwards.
 */
#include "battle/stage/StageWaveManager.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/StageEnums.h"
#include "master/stage/StageBattleMaster.h"

namespace {

constexpr int32_t breathMs = 200;

/// Seconds for which stragglers are put up with.
float StragglerTime() { return float(GlobalConfigMaster::GetInt(E_GlobalConfig::WaveClearExceptionTime)) * 0.001f; }

template <class Visit>
void ForEachLiving(const List<Ref<DataStageWaveGroup>>& groups, Visit visit) {
  for (auto& group : groups) {
    for (auto& wave : group->Waves()) {
      for (auto& monster : wave->GetMonsters()) {
        // The cast also yields null for an empty handle, so such entries are skipped along with
        // the dead.
        auto* enemy = dynamic_cast<GoCharacterEnemy*>(monster.get());
        if (enemy && !enemy->IsDie()) visit(*enemy);
      }
    }
  }
}

}  // namespace

StageWaveManager::StageWaveManager() = default;
StageWaveManager::~StageWaveManager() = default;

void StageWaveManager::Initialize(Handle<StageManager> manager, Handle<EnemyManager> enemyManager,
                                  const Ref<DataStageRoomBase>& dataRoom, const List<Ref<DataHeroSkill>>&,
                                  Ref<DataWorld> dataWorld) {
  _stage = std::move(manager);
  _battle = BattleManager::Instance();
  _enemyManager = std::move(enemyManager);
  _dataBattle = As<DataStageRoomBattle>(dataRoom);
  _dataWorld = std::move(dataWorld);
  // Lives from here until the release, not just while Play runs, so a death among the reserved
  // waves can already decide the stage.
  _deathDispose = _enemyManager->OnEnemyDieBefore().Subscribe(
      [this](const Handle<GoCharacterBase>& fallen) { SweepIfWonBy(dynamic_cast<GoCharacterEnemy&>(*fallen)); });
}

Task<> StageWaveManager::CreateAsync(bool isReset) {
  if (isReset) _dataBattle->ResetWave();
  _stop = false;
  co_await _enemyManager->PreloadAsync(_dataBattle->Wave());
}

void StageWaveManager::MigrateWave(const BattleBreakSaveData& data) {
  _isContinue = data.Continue > 0;
  _continueTime = data.ContinueTime;
  for (auto& group : _dataBattle->Wave()->List()) {
    for (auto& wave : group->Waves()) {
      // Being in the save goes before the time check: a saved wave comes again even if its end has
      // passed. Of the others, with a saved time of 75, one that ended at 60 is closed and one
      // that ends at 90 stays open. The boss's group is never closed by time, or the stage could
      // count as beaten without its boss.
      if (data.RemainWave.Find([&](auto& saved) { return saved->id == wave->Master()->id; })) {
        _reserverWaves.Add(wave);
      } else if (group != LastWave() && data.Time > float(wave->End())) {
        wave->ForceClear();
      }
    }
  }
}

float StageWaveManager::EndTime() const {
  int32_t timeout = _dataBattle->Master()->Timeout;
  // A timeout of 0 or less means the default, so Progress doesn't divide by it.
  return float(timeout >= 1 ? timeout : GlobalConfigMaster::GetInt(E_GlobalConfig::DefaultTimeOverSec));
}

float StageWaveManager::Progress() const { return std::clamp(_battle->PlayTime() / EndTime(), 0.0f, 1.0f); }

List<Ref<DataStageWave>> StageWaveManager::GetRemainWaveForBattleBreak(float time) const {
  return _dataBattle->Wave()->GetNotClearWaves(time);
}

Task<> StageWaveManager::Play() {
  _stop = false;
  _updateDispose.Dispose();
  // A Play still waiting from before ends as cancelled, while the member already holds a fresh
  // signal for this one.
  std::exchange(_clearSignal, {}).Cancel();
  _gameOverWaves = _dataBattle->Wave()->List().Where([](auto& group) { return group->IsTimeOverWave(); });
  _spawnCount = 0;
  _isFirstCheck = true;
  _removalDispose = _enemyManager->OnEnemyRemoved().Subscribe([this](auto enemy) { Forget(enemy); });
  co_await RespawnReservedAsync();
  // The release may have come during the respawn; subscribing now would bring back the update it
  // had disposed of.
  if (_isReleased) co_return;

  _continueDispose = _battle->OnContinue().Subscribe([this] {
    _isContinue = true;
    _continueTime = _battle->PlayTime();
  });
  _sinceSweep = 0;
  _updateDispose = EveryFrame().Subscribe([this] { UpdateWaves(); });
  co_await _clearSignal.Wait();
  if (!_stop) co_await FinishAsync();
}

Task<> StageWaveManager::ReleaseAsync() {
  // The flags go up before the cancel, so that whatever it wakes already sees them.
  _stop = _isReleased = true;
  _updateDispose.Dispose();
  _deathDispose.Dispose();
  _clearSignal.Cancel();
  co_return;
}

bool StageWaveManager::IsWon() const {
  return _isClear && !_enemyManager->IsExistEnemy() && _dataWorld->WorldType() != E_WorldType::League;
}

const Ref<DataStageWaveGroup>& StageWaveManager::LastWave() const { return _dataBattle->Wave()->BossGroup(); }

Task<> StageWaveManager::RespawnReservedAsync() {
  // Taken out of the member first, so that another Play doesn't send them a second time.
  for (auto wave : std::exchange(_reserverWaves, {})) {
    co_await SpawnMonster(wave, _battle->PlayTime(), false, LastWave() && LastWave()->Group() == wave->Group());
    co_await DelayMs(breathMs);
  }
}

Task<> StageWaveManager::FinishAsync() {
  SpareHeroIfWon();
  co_await DelayMs(breathMs);
  if (_isReleased) co_return;  // the enemies may be those of the next stage by now
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::WaveClearRemoveAll) == 1 && !_dataWorld->IsParkingStage() &&
      !_dataBattle->HasKillTarget()) {
    _enemyManager->RemoveForBossClear(true);
  }

  // A kill target has to be met to the last enemy; elsewhere stragglers hold nobody up for long.
  float patience = IsKillTargetSent() ? std::numeric_limits<float>::infinity() : StragglerTime();
  // A setting of 3000 gives stragglers 3 seconds of the player's time. With a kill target the
  // patience is infinite, and taking from it leaves it so: only an empty field or a stop ends the
  // loop.
  while (!_stop && _enemyManager->FieldEnemyCount() >= 1) {
    if (_isDecided) SendReaperAway();  // it may have been on its way
    patience -= BattleTime::DeltaTimePlayer();
    if (patience < 0) break;
    co_await NextFrame();
  }
  while (!_stop && _enemyManager->IsLastActPlaying()) co_await NextFrame();
  if (_stop) co_return;
  // Asked again because the first call does nothing while enemies are left, and the field may have
  // emptied since.
  SpareHeroIfWon();
  co_await DelayMs(breathMs);
  if (!_isReleased) _subjectStageComplete.Send();
}

/// What still flies or burns takes no victory away; only a boss's last act may.
void StageWaveManager::SpareHeroIfWon() const {
  auto hero = _battle->PlayerManager()->ControlHero();
  if (hero && IsWon() && !_enemyManager->IsLastActPlaying()) hero->SetInvincibilityMode(true);
}

void StageWaveManager::UpdateWaves() {
  // After StopSpawn the signal is no longer set from here, so Play waits on until a release or
  // another Play cancels it.
  if (_stop) return;
  auto& waves = *_dataBattle->Wave();
  int32_t fieldLimit = FieldLimit();
  // Taken once for the whole pass: a group that clears during the loop counts for the others only
  // in the next frame.
  auto startGroups = waves.GetStartGroups(), clearGroups = waves.GetClearGroups();
  for (auto& group : waves.List()) UpdateGroup(group, clearGroups, startGroups, fieldLimit);

  if (IsKillTargetSent() || AreWavesDone()) {
    _isClear = true;
    _updateDispose.Dispose();
    _clearSignal.Set();
  }
  // Reached with the signal unset when the boss has fallen but other waves are still open; the
  // sweep then closes them over the next frames. If the signal was set above, this is the last
  // pass.
  if (IsBossBeaten()) return SweepAfterBoss();
  if (_isContinue) HoldReaperBack();
}

void StageWaveManager::UpdateGroup(const Ref<DataStageWaveGroup>& group, const List<int32_t>& clearGroups,
                                   const List<int32_t>& startGroups, int32_t fieldLimit) {
  if (group->IsUnlimited() && IsBossBeaten()) group->ForceClear();
  float playTime = _battle->PlayTime(), delta = BattleTime::DeltaTime() * _battle->BattleTimeRate();
  int32_t onField = _enemyManager->FieldEnemyCount();
  if (!group->Update(playTime, delta, onField, _enemyManager->EnemyKillCount(), clearGroups, startGroups)) return;
  // A time-over group that falls due after the boss's end is closed instead of sent.
  if (group->IsTimeOverWave() && IsBossBeaten()) return group->ForceClear();

  auto wave = group->PickWave();
  // With a limit of 100 and 100 on the field, a normal wave is held back, while any other still
  // goes out.
  if (!wave || (IsNormalWave(*wave) && onField >= fieldLimit)) return;
  // The flag is used up only by a wave that is really sent, not by one held back above.
  SpawnMonster(wave, playTime, std::exchange(_isFirstCheck, false), group == LastWave()).Forget();
}

bool StageWaveManager::IsBossBeaten() const {
  // With a kill target this stays false, so none of the clean-up after a boss happens on such
  // stages.
  return !_dataBattle->HasKillTarget() && LastWave() && LastWave()->IsClear();
}

bool StageWaveManager::IsKillTargetSent() const {
  if (_dataWorld->IsParkingStage() || !_dataBattle->HasKillTarget()) return false;
  // Compares what was spawned, not what was killed: at 300 to win, the 300th spawn ends the
  // sending, and FinishAsync then waits for the deaths.
  return _isDecided || _spawnCount >= _dataBattle->KillsToWin();
}

bool StageWaveManager::AreWavesDone() const {
  return !_dataBattle->HasKillTarget() && !_dataWorld->IsUnlimitedBattle() &&
         _dataBattle->Wave()->IsClear(_battle->PlayTime());
}

/// The last boss takes the others along, as does the last of those who had to fall.
void StageWaveManager::SweepIfWonBy(const GoCharacterEnemy& fallen) {
  if (_dataWorld->IsParkingStage()) return;
  // Without a kill target, the fall of one last boss isn't enough while another boss lives.
  const bool isWon = _dataBattle->HasKillTarget() ? _enemyManager->EnemyKillCount() >= _dataBattle->KillsToWin()
                                                  : fallen.DataEnemy()->IsLastBoss() && !IsBossLeft();
  if (!isWon) return;
  // From here on IsKillTargetSent holds even if fewer were spawned than the target asks for, and
  // FinishAsync keeps sending the reaper away.
  _isDecided = true;
  // At once: of a volley that hits in one moment, the first shots may have killed the boss by the hero's thorns.
  auto hero = _battle->PlayerManager()->ControlHero();
  if (hero && !fallen.HasLastAct()) hero->SetInvincibilityMode(true);
  _enemyManager->RemoveForBossClear(false);
  SendReaperAway();
}

/// The reaper is none: it goes with the last of them.
bool StageWaveManager::IsBossLeft() const {
  return std::ranges::any_of(_enemyManager->Characters().Items(), [](auto& member) {
    auto* enemy = dynamic_cast<GoCharacterEnemy*>(member.get());
    return enemy && enemy->IsBoss() && !enemy->DataEnemy()->IsReaper() && !enemy->IsDie();
  });
}

/// Those who come late leave, too.
void StageWaveManager::SweepAfterBoss() {
  auto& groups = _dataBattle->Wave()->List();
  _sinceSweep += BattleTime::DeltaTime();
  SendReaperAway();
  for (auto& group : groups) {
    if (group->IsUnlimited()) group->ForceClear();
  }
  // The count starts with the boss's end, so latecomers get the full straggler time before the
  // first sweep, and again between sweeps.
  if (_sinceSweep <= StragglerTime()) return;
  _sinceSweep = 0;
  ForEachLiving(groups, [&](GoCharacterEnemy& enemy) {
    if (enemy.DataEnemy()->Grade() != E_EnemyGrade::Boss)
      _enemyManager->RemoveForBossClear(Handle<GoCharacterBase>(&enemy));
  });
}

void StageWaveManager::SendReaperAway() {
  // Goes over a copy, since removing an enemy may change the list.
  for (auto& enemy : _enemyManager->Characters().Copy()) {
    if (enemy && enemy->EnemyData()->IsReaper()) _enemyManager->RemoveForBossClear(enemy);
  }
}

void StageWaveManager::HoldReaperBack() {
  if (!_gameOverWaves.Find([](auto& group) { return group->IsAnyUsed(); })) return;
  // Continued at 600 seconds with a setting of 30, the reaper stays away until 630.
  bool isAway = _battle->PlayTime() < _continueTime + float(GetContinueReaperTime());
  ForEachLiving(_gameOverWaves, [&](GoCharacterEnemy& reaper) {
    // Acts only on a change: an active reaper that should be away is hidden, a hidden one whose
    // time has come is shown.
    if (reaper.GetNode().IsSelfActive() != isAway) return;
    isAway ? reaper.HideForSystem() : reaper.ShowForSystem();
  });
}

int32_t StageWaveManager::GetContinueReaperTime() const {
  // World 6 is the first with the second setting; world 5 still takes the general one.
  if (_dataWorld->IsNormalSurvivorStage() && _dataWorld->World() > 5) {
    return GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueReaperTime2);
  }
  return GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueReaperTime);
}

// Its figure will serve another wave, for which this one must not wait.
void StageWaveManager::Forget(const Handle<GoCharacterEnemy>& enemy) {
  for (auto& group : _dataBattle->Wave()->List()) {
    for (auto& wave : group->Waves()) wave->GetMonsters().Remove(enemy);
  }
}

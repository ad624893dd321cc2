/*
 * Drives a stage's time from its start until it is stopped. The start picks the limit and the
 * speed, then a step on each frame advances the play time, counts down revivals, and either checks
 * the limit or sends the time as text. The play time itself lives in the battle, while the clock
 * holds the limit and the waiting times. Running out of time only sends a signal; the freeze is a
 * separate call.
 */
#include "battle/rules/BattleClock.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleTimeScaleController.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/stage/StageBattleMaster.h"
#include "master/text/Localize.h"

void BattleClock::WatchStage(const Ref<DataStageRoomBattle>& room, Subscriptions& stage) {
  stage.Add(Interval(1).Subscribe(&*_battle->Mono(), [this](int64_t) {
    _battle->_subjectUpdateSec.Send();
    _battle->SceneParam()->UserModel->AddPlayTimeSec();
  }));
  if (_battle->DataWorld()->IsParkingStage() || _battle->IsBossRushMode()) _battle->SetPlayTime(0);
  // The list is captured by reference because the start adds the frame step to it, so it must
  // outlive this subscription.
  stage.Add(_battle->OnGameStart().Subscribe([this, room, &stage] { Begin(room, stage); }));
  // The time left is saved rounded up and at least 1: 12.2 becomes 13, and 0 becomes 1.
  if (!_battle->IsBossRushMode()) return;
  // With each save, so that a kill undoes a fight together with its time. What ends the rush notes that by itself.
  stage.Add(_battle->OnSaving().Subscribe(
      [this] { OpenAscension::SetTimeLeft(std::max(ToInt32(std::ceil(_remainTimeForBossRush)), 1)); }));
}

void BattleClock::Begin(const Ref<DataStageRoomBattle>& room, Subscriptions& stage) {
  _battle->SceneParam()->UserModel->FootPrint();
  // A second start would otherwise leave two steps running and count the time twice.
  Stop();
  if (_battle->IsBossRushMode()) {
    // The rush has one budget for several stages: with 300 left and 40 played, 260 remain as the
    // limit of the next stage, whose play time starts from 0 again.
    _timeoutTargetTime = _remainTimeForBossRush;
    _battle->TimeScale()->SetGlobalTimeScale("BossRush",
                                             GlobalConfigMaster::GetFloat(E_GlobalConfig::AscendBattleTimeScale));
  } else {
    _timeoutTargetTime = float(room->Master()->Timeout);
    _battle->TimeScale()->RestoreGlobalTimeScale("BossRush");
  }
  _showsPlayTime = !room->HasKillTarget() && !_battle->DataWorld()->IsParkingStage();
  // The setting is in thousandths of a second, so 5000 gives 5 seconds.
  _reviveTime = float(GlobalConfigMaster::GetInt(E_GlobalConfig::PvpReviveTime)) * 0.001f;
  _playerReviveTime = _enemyReviveTime = 0;
  // This may be null, which the step checks before it looks for a death.
  _enemyHero = _battle->NeutralManager()->GetMainHero();
  ChooseSpeed();
  _timeoutDispose = EveryFrame().Subscribe(&*_battle->Mono(), [this] { Step(); });
  stage.Add(_timeoutDispose);
}

void BattleClock::ChooseSpeed() {
  using enum E_GlobalConfig;
  bool isChosen = _battle->SceneParam()->BattleTimeAccelMode;
  // Rates are stored in thousandths: 1500 means 1.5 times.
  auto rate = [](E_GlobalConfig key) { return float(GlobalConfigMaster::GetInt(key)) * 0.001f; };
  if (_battle->DataWorld()->Difficulty() >= 1) {
    _accel = isChosen ? rate(BattleTimeAccelRateDifficulty) : rate(BattleTimeAccelRateDifficultyOff);
  } else {
    // Below difficulty 1 the speed is plain unless the player chose the faster one; from 1 on,
    // both choices have a rate of their own.
    _accel = isChosen ? rate(BattleTimeAccelRate) : 1;
  }
  _battleTimeRate = _accel;
  _battletimeFormat = "{0:D2}:{1:D2}";
  if (_accel <= 1) return;
  _battletimeFormat =
      Localize::Get(isChosen ? E_Localize::BattleAccelTimeFormat : E_Localize::BattleTimeFastFormat, _battletimeFormat);
}

void BattleClock::Step() {
  bool isLeague = _battle->DataWorld()->WorldType() == E_WorldType::League;
  bool isDead = _battle->PlayerManager()->ControlHero()->IsDie();
  // Outside the league a dead hero halts the play time and the limit; in the league both run on
  // during the wait.
  if (isDead && !isLeague) return;

  // The play time drops to normal speed while the last wave has anyone active. At a rate of 1.5, a
  // frame of 0.02 seconds otherwise counts as 0.03.
  _battleTimeRate = IsLastWaveUp() ? 1 : _accel;
  // An event pause holds only the play time; revivals and the limit check go on.
  if (!_pauseByEvent) {
    _battle->SetPlayTime(_battle->PlayTime() + BattleTime::GetDeltaTime(E_Team::Player) * _battleTimeRate);
  }
  if (isLeague) {
    if (isDead && WaitForRevival(E_Team::Player, _playerReviveTime))
      _battle->PlayerManager()->ReviveAsync(1, true).Forget();
    if (_enemyHero && _enemyHero->IsDie() && WaitForRevival(E_Team::Neutral, _enemyReviveTime))
      _battle->NeutralManager()->ReviveAsync(1, true).Forget();
  }

  // A stage with a limit never sends the play time text. The rush is checked even with a limit of
  // 0, which then counts as used up.
  if (_timeoutTargetTime > 0 || _battle->IsBossRushMode()) return CheckLimit();
  // Without a listener the text is not built each frame.
  if (!_showsPlayTime || !_subjectPlayTime.HasSubscribers()) return;
  int32_t seconds = ToInt32(_battle->PlayTime());
  _subjectPlayTime.Send(Format(_battletimeFormat, seconds / 60, seconds % 60));
}

bool BattleClock::IsLastWaveUp() const {
  auto last = _battle->Stage()->WaveManager()->LastWave();
  return last && std::ranges::any_of(last->Waves().Items(), [](auto& wave) { return wave->ActiveCount() > 0; });
}

bool BattleClock::WaitForRevival(E_Team team, float& waited) {
  // The time is sent before this frame is added, so the first value is the full wait.
  _subjectReviveTime.Send(team, _reviveTime - waited);
  waited += BattleTime::GetDeltaTime(E_Team::Player);
  if (waited < _reviveTime) return false;
  // The wait is reset for the next death, and the empty value tells listeners that the countdown
  // is over.
  waited = 0;
  _subjectReviveTime.Send(team, std::nullopt);
  return true;
}

void BattleClock::CheckLimit() {
  float remain = _timeoutTargetTime - _battle->PlayTime();
  if (_battle->IsBossRushMode() || _battle->DataWorld()->WorldType() == E_WorldType::League) {
    // The raw value is kept, so it can fall below 0, while listeners get it held between 0 and the
    // limit.
    _remainTimeForBossRush = remain;
  }
  _subjectRemainTime.Send(std::max(0.0f, std::min(remain, _timeoutTargetTime)));
  if (_battle->PlayTime() < _timeoutTargetTime) return;
  // The last one still falls, or has yet to, but it was beaten in time.
  if (_battle->Stage()->WaveManager()->IsWon() || _battle->EnemyManager()->IsAnyBeaten())
    return _battle->SetPlayTime(_timeoutTargetTime);
  // The step is not stopped here, so the signal comes again on later frames until the clock is
  // stopped.
  _battle->_subjectTimeUp.Send();
}

// The clock stops first, so no further time-up is sent. Both sides then become invincible, so that
// blows still under way cannot change the outcome.
void BattleClock::FreezeForTimeout() {
  Stop();
  _battle->Controller()->Stop();
  auto hero = _battle->PlayerManager()->ControlHero();
  hero->StopLogic();
  hero->Stop();
  hero->Idle();
  hero->SetInvincibilityMode(true);
  // Seen from the player's team, this covers the enemies and the neutral team; empty entries are
  // skipped.
  for (auto& foe : _battle->Util()->GetTargetTeamManager(E_Team::Player)->Characters()) {
    if (!foe) continue;
    foe->SetInvincibilityMode(true);
    foe->StopLogic();
  }
}

#pragma once
#include "engine/core/Subject.h"

enum class E_Team : int32_t;
class BattleManager;
class DataStageRoomBattle;
class GoCharacterHero;

/// Runs a stage's play time, its limit, its one-second tick and the league's revivals. The screen writes what the
/// streams tell; all times are seconds.
class BattleClock : public Object {
public:
  explicit BattleClock(Handle<BattleManager> battle) : _battle(std::move(battle)) {}

  /// For each stage: the tick runs from now on, the play time from the game's start.
  void WatchStage(const Ref<DataStageRoomBattle>& room, Subscriptions& stage);
  /// The play time stands until the next start.
  void Stop() { _timeoutDispose.Dispose(); }
  /// Ends the fight when the time is up; the game over follows from the flow.
  void FreezeForTimeout();
  void SetPauseEvent(bool on) { _pauseByEvent = on; }

  /// How much faster than the game the play time runs.
  float BattleTimeRate() const { return _battleTimeRate; }
  /// Also the league's; it may fall below 0.
  float RemainTimeForBossRush() const { return _remainTimeForBossRush; }
  void SetRemainTimeForBossRush(float seconds) { _remainTimeForBossRush = seconds; }

  /// Minutes and seconds, where the stage shows its play time; each frame.
  Observable<const std::string&>& OnPlayTimeText() { return _subjectPlayTime; }
  /// Each frame of a stage with a limit.
  Observable<float>& OnRemainTime() { return _subjectRemainTime; }
  /// While a hero of the league is dead; nothing when it is back.
  Observable<E_Team, std::optional<float>>& OnReviveTime() { return _subjectReviveTime; }

private:
  void Begin(const Ref<DataStageRoomBattle>& room, Subscriptions& stage);
  void ChooseSpeed();
  void Step();
  bool IsLastWaveUp() const;
  /// True when the wait is over.
  bool WaitForRevival(E_Team team, float& waited);
  void CheckLimit();

  Handle<BattleManager> _battle;
  Handle<GoCharacterHero> _enemyHero;
  Link _timeoutDispose;
  std::string _battletimeFormat;
  float _accel = 1, _battleTimeRate = 1, _timeoutTargetTime = 0, _remainTimeForBossRush = 0;
  float _reviveTime = 0, _playerReviveTime = 0, _enemyReviveTime = 0;
  bool _pauseByEvent = false, _showsPlayTime = false;
  Subject<const std::string&> _subjectPlayTime;
  Subject<float> _subjectRemainTime;
  Subject<E_Team, std::optional<float>> _subjectReviveTime;
};

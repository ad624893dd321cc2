#pragma once
#include <map>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Subject.h"

class BattleManager;
class DataItem;
class DataRewardItem;
class DataStageRoomBattle;
struct UserTreasureEntity;

/// What the player gains in a battle: coins, score, experience, kills, pick-ups, and the way to the boss.
class BattleTally : public Object {
public:
  explicit BattleTally(Handle<BattleManager> battle) : _battle(std::move(battle)) {}

  /// Once, when the teams and the drops exist.
  void WatchBattle();
  /// For each stage; what it subscribes goes into `stage`.
  void WatchStage(const Ref<DataStageRoomBattle>& room, Subscriptions& stage);

  /// Pays the coins and their bonuses. What is less than a coin waits for the next call.
  void AddCoin(int32_t coin, float addRate);
  void AddScore(int32_t score);
  /// For the hero.
  void AddExp(int32_t exp);
  /// In percent. The combo earns nothing at present.
  int32_t GetComboBonus() const { return 0; }
  /// The treasures picked up, in their order. It is asked at the end of a stage: those on their way to the hero count.
  List<Ref<DataRewardItem>> GetDropItems();
  /// The same while they still fly.
  List<Ref<DataRewardItem>> FoundItems() const;

  /// Counts the stage's kills on from `currentKillCount`, and gives experience for each.
  void CheckComboAndStageProgress(int32_t currentKillCount, const Ref<DataStageRoomBattle>& dataStageBattle,
                                  bool isNextBossBattle, Subscriptions& stage);
  void UpdateStageProgress(int32_t kill, int32_t targetKill, bool isNextBossBattle);
  /// While the screen hides the bar, as in the tutorial, kills bring the boss no nearer.
  void SetProgressShown(bool shown) { _isProgressShown = shown; }

  int64_t Score() const { return _score; }
  int32_t MonsterKill() const { return _monsterKill; }
  /// Kills on the idle stage since the player was last hurt.
  int32_t MonsterKillCombo() const { return _monsterKillCombo; }
  /// What each kind of enemy has taken of the heroes' health in this stage, by its name. Things have none.
  const std::map<std::string, int64_t>& Wounds() const { return _wounds; }
  // The league's kills.
  int32_t PlayerScore() const { return _playerScore; }
  int32_t EnemyScore() const { return _enemyScore; }

  Observable<int32_t>& OnMonsterKill() { return _subjectKill; }
  /// The score, after each hit on the boss that can't die.
  Observable<int64_t>& OnBossDamage() { return _subjectBossDamage; }
  /// The player's, then the opponent's.
  Observable<int32_t, int32_t>& OnLeagueScore() { return _subjectLeagueScore; }
  /// The boss may be called; also after each further kill.
  Observable<>& OnBossReady() { return _subjectBossReady; }

private:
  void WatchMode(const Ref<DataStageRoomBattle>& room, Subscriptions& stage);
  void WatchLeague(Subscriptions& stage);
  void SetCombo(int32_t combo);
  void PickUpCoin();
  void PickUpItem(const Ref<DataItem>& item);

  Handle<BattleManager> _battle;
  List<Ref<UserTreasureEntity>> _dropTreasures;
  float _coinFloat = 0;
  int64_t _score = 0;
  int32_t _monsterKill = 0, _monsterKillCombo = 0, _playerScore = 0, _enemyScore = 0;
  std::map<std::string, int64_t> _wounds;
  std::string _lastAttacker;
  bool _isProgressShown = true;
  Subject<int32_t> _subjectKill;
  Subject<int64_t> _subjectBossDamage;
  Subject<int32_t, int32_t> _subjectLeagueScore;
  Subject<> _subjectBossReady;
};

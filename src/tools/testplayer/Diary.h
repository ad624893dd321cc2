#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>

#include "domain/userdata/log/LogEntities.h"
#include "tools/testplayer/Journey.h"

enum class E_Mission : int32_t;
class BattleManager;
class GoCharacterBase;
class UserMissionModel;
class DataRewardItem;
class DataWorld;

/// Notes how the player of a play test gets on. It looks into the game, but has no say in what the player does.
class Diary : public Object {
public:
  explicit Diary(bool isOfANewcomer = false) { _journey.IsOfANewcomer = isOfANewcomer; }

  /// The day's play begins now.
  void Open(int32_t day);
  /// Call it often: a battle that it hasn't seen isn't counted.
  void Look();
  void NoteOffers(const std::set<std::string>& abilities) {
    for (auto& name : abilities) {
      if (!name.empty()) Note("offer", name);
    }
  }
  const Journey& Read() const { return _journey; }
  /// "stage W-S, best W-S, level L, K kills"
  std::string Summary() const;

private:
  Journey::Moment Now() const;
  void Watch(BattleManager& battle);
  void LookAtTheRoad(const BattleManager& battle);
  void LookForNews(const BattleManager& battle);
  void LookAtTheHero(const BattleManager& battle);
  void LookAtTheQuest(const BattleManager& battle);
  void NoteQuest(const UserMissionModel& quest);
  void NoteClaim(const std::string& kind, const List<Ref<Item>>& lines);
  bool IsDoneBefore(const UserMissionModel& quest) const;
  void WatchDeeds(BattleManager& battle);
  void NoteEntry(const DataWorld& world);
  void LookAtTheClaims(const BattleManager& battle, double passed);
  void CountCurrencies();
  void TakeSample();
  void Note(const std::string& kind, const std::string& name);
  void NoteVictory(const DataWorld& world);
  void NoteDefeat(const BattleManager& battle);
  void NoteBoss(const Handle<GoCharacterBase>& boss, const BattleManager& battle);
  void NoteAttacks();
  void NoteBossEnd(bool isBeaten);

  Journey _journey;
  std::set<std::string> _known;
  std::map<std::pair<E_Mission, int32_t>, int64_t> _deeds;  ///< By what a quest would call it, and its parameter.
  Ref<UserLogItemEntity> _lastGain;                         ///< In the player's log.
  List<Ref<DataRewardItem>> _questPay = nullptr;
  int32_t _idleStage = 0;  ///< 0 where it isn't one.
  double _idleSeconds = 0, _coinsAMinute = 0;
  int64_t _idleCoins = 0;
  Handle<Object> _watched;
  Handle<GoCharacterBase> _newBoss;  ///< While the hero fights it for the first time.
  double _lookedAt = 0, _newsAt = 0, _sampledAt = 0, _runBeganAt = 0;
  bool _hasJustAscended = false, _isInRush = false;
  int32_t _stage = 1, _level = 1, _quest = 0;
  std::optional<int32_t> _bestOnHard;  ///< Unknown before the first look.
  int64_t _kills = 0, _power = 0;
};

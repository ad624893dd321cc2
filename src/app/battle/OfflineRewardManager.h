#pragma once
#include "engine/core/Subject.h"
#include "framework/save/SaveData.h"

class BattleManager;
class DataRewardItem;
class GoAppWatcher;
class UserDataModel;

struct OfflineSaveData : SaveData<OfflineSaveData> {
  int64_t LastTick = 0;      ///< When the player left, in Unix ms of the server's clock; 0 where nothing is owed.
  int32_t UseOfflineDB = 0;  ///< 1: the cloud has that moment too.
  FIELDS(LastTick, UseOfflineDB)
  TYPE(Brisolt.Core.OfflineSaveData)
};

/// The squad fights on while the player is away. This notes when they leave, and pays for the time when they are back.
class OfflineRewardManager : public Object {
public:
  explicit OfflineRewardManager(Handle<GoAppWatcher> watcher) : _watcher(std::move(watcher)) {}

  /// For each battle, until its scene goes. On the idle stage it ends when what is owed has been paid.
  Task<> StartAsync(Ref<BattleManager> battle);
  Task<> CheckReward(Ref<BattleManager> battle, bool waitRewardAnimation);
  /// On the way to the title: the time away counts from now, unless it does already or the count was stopped.
  void ForceAppPause();
  /// Where the player is no longer away: another device plays on, or they begin anew.
  void Stop();

private:
  struct Gain {
    Ref<BattleManager> Battle;
    List<Ref<DataRewardItem>> Rewards;
    float Minutes = 0;
    bool TookAdvert = false;
  };

  Task<> ResumeAsync(Handle<BattleManager> battle);
  void RecordPause();
  void Record(int64_t tick);
  void Settle();
  Task<int64_t> GetLastTsAsync(Ref<UserDataModel> user);
  /// Nothing where nobody has left, or where it can't be told for how long.
  Task<std::optional<float>> MinutesAwayAsync(Ref<UserDataModel> user);
  /// Ends in the moment of the grant.
  Task<Gain> PayAsync(Ref<BattleManager> battle, float totalMinute);
  static Task<> SaveAndShowAsync(Gain gain, bool waitRewardAnimation);

  Handle<GoAppWatcher> _watcher;
  Subscriptions _dispose;
  Ref<OfflineSaveData> _save;
  bool _isWatching = false, _checkReward = false;
  bool _isOwed = false;  // a check has ended without paying: later pauses don't take the place of that one
};

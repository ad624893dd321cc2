#pragma once
#include "domain/userdata/save/OfflineSaveData.h"
#include "engine/core/Subject.h"

class BattleManager;
class DataRewardItem;
class GoAppWatcher;

/// The squad fights on while the player is away. This notes when they leave and return, and pays for the time between.
class OfflineRewardManager : public Object {
public:
  explicit OfflineRewardManager(Handle<GoAppWatcher> watcher) : _watcher(std::move(watcher)) {}

  /// For each battle. On the idle stage it ends when what is owed has been paid.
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
  void Leave();
  void Settle(int64_t milliseconds);
  /// When the player left; 0 where nothing is owed, or where it can't be told yet for how long.
  Task<int64_t> GetLastTsAsync();
  /// Ends in the moment of the grant.
  Task<Gain> PayAsync(Ref<BattleManager> battle, float totalMinute, int64_t milliseconds);
  static Task<> SaveAndShowAsync(Gain gain, bool waitRewardAnimation);

  Handle<GoAppWatcher> _watcher;
  Subscriptions _dispose;
  Ref<OfflineSaveData> _absence;  // null while nobody plays here
  bool _isChecking = false;
};

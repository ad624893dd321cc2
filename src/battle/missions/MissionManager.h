#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "engine/core/Task.h"

enum class E_Mission : int32_t;
enum class E_MissionCategory : int32_t;
class BattleManager;
class DataMission;
class MissionHandler;
class UserDataModel;
class UserMissionModel;
class UserMissionUseCase;

/// The player's missions during one battle scene: it issues and renews them, keeps a handler for each that counts now,
/// and marks them as claimed. Whoever claims grants the reward. Once initialised it writes back whenever the battle
/// saves, and clears itself when the battle is released.
class MissionManager : public Object {
public:
  /// Brings the stored missions into line with the table and the calendar. Nothing counts before `Start`.
  Task<> InitializeAsync(Handle<BattleManager> battle, Ref<UserDataModel> userDataModel);
  void Start();
  void Clear();
  void SaveRepository();

  /// Null when the chain of quests has ended.
  const Ref<MissionHandler>& CurrentQuest() const { return _currentQuest; }
  /// Without those of contents that are locked; unsorted.
  List<Ref<UserMissionModel>> GetList(E_MissionCategory category) const;
  /// Whether one waits to be claimed.
  bool IsCompleteAny(E_MissionCategory category) const;
  /// Null where the mission doesn't count now.
  Ref<MissionHandler> HandlerOf(int32_t missionId) const;

  /// True once for a mission: then its reward is due. The next quest, or the next of its group, takes over.
  Task<bool> CompleteAsync(Ref<UserMissionModel> model);

  /// Whether the mission may be issued, or was had in this day, week or period already.
  bool CheckValid(const Ref<DataMission>& mission, DateTime utc) const;
  /// Renews the daily and weekly missions whose time is over, and begins those of a new event, as soon as the server's
  /// time is known.
  Task<> CheckMissionByTime();
  /// Fetches the counts of which no event tells.
  Task<> CheckMissionByManual();

  /// The next quest; null after the last.
  Observable<Ref<UserMissionModel>>& OnUpdateQuest() { return _subjectUpdateQuest; }
  Observable<Ref<UserMissionModel>>& OnNextMission() { return _subjectNextMission; }
  /// At each step of a mission that waits to be claimed.
  Observable<Ref<UserMissionModel>>& OnNotifyMissionComplete() { return _subjectNotifyMissionComplete; }
  /// A new day or week has brought new missions.
  Observable<>& OnRefresh() { return _subjectRefresh; }

private:
  void IssueFirstQuest(const List<Ref<UserMissionModel>>& stored);
  void IssueByCalendar(const List<Ref<UserMissionModel>>& stored, DateTime utc);
  void Issue(const Ref<DataMission>& mission, DateTime utc);
  /// For all that count now and have none.
  void MakeHandlers();
  void WatchCalendar(DateTime utc);
  /// Null where the kind has no handler.
  Ref<MissionHandler> AddHandler(const Ref<UserMissionModel>& model);
  void WatchCompletion(const Ref<UserMissionModel>& model);
  void NotifyIfComplete(const Ref<UserMissionModel>& model) const;
  bool MoveQuestOn(const Ref<MissionHandler>& finished);
  void MoveGroupOn(const Ref<MissionHandler>& finished);
  bool IsHidden(E_Mission mission) const;
  void TellOfMissedRewards();

  Ref<UserMissionUseCase> _useCase;
  Subscriptions _dispose;
  List<Ref<MissionHandler>> _caches;
  Ref<MissionHandler> _currentQuest;
  Subject<Ref<UserMissionModel>> _subjectUpdateQuest, _subjectNextMission, _subjectNotifyMissionComplete;
  Subject<> _subjectRefresh;
  Ref<UserDataModel> _userDataMdel;
  Handle<BattleManager> _battle;
  bool _checkMissionTime = false, _hasMissedRewards = false;
};

#pragma once
#include <optional>

#include "domain/data/raid/DataRaidRoom.h"

class ChatManager;
class DataRaidUser;
class DatabaseListener;
class DatabaseSnapshot;
class SDKFirebaseDatabase;

/// The raid in which the player takes part, as the database tells it, and the list of the newest rooms. The device
/// remembers the room, so that the player is in it again after a restart.
///
/// Operations that answer false have told the player why.
class RaidManager : public Object {
public:
  /// After each login.
  Task<> InitializeAsync(Ref<SDKFirebaseDatabase> db);

  /// Public and private ones alike.
  const List<Ref<DataRaidRoom>>& Rooms() const { return _rooms; }
  void WatchRoomList(bool on);

  /// Its creation point has been paid. Where there is no room in the end, the player gets that back.
  Task<bool> CreateRoom(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t level, bool isPublic,
                        int32_t entryLevel);
  /// Takes the id as the player has typed or pasted it. Whoever is new there owes an entry point, as
  /// `OpenClaim::RaidEntry` tells: the caller takes it, and drops the claim with the save that does.
  Task<bool> JoinRoom(std::string roomid, Ref<UserDataModel> user, Ref<UserCharacterModel> character);
  Task<bool> ReEnterRoom(std::string roomid, bool isShowError);
  /// Into the room that the device remembers, if there is one and the player isn't in a raid. False where nobody can
  /// tell now whether it still stands.
  Task<bool> ReturnAsync();
  /// Only on this device: in the database the player stays a member.
  void ReleaseCurrentRaid(bool deleteCache);

  bool IsRaidEntered() const { return bool(_raid.Room); }
  /// False where the database doesn't tell the members and their battles within seconds. Before that nobody knows what
  /// the player has earned.
  Task<bool> WaitUntilKnownAsync();
  bool IsOwner() const;
  // Outside a room there is none, nobody, nothing, and a chat that leads nowhere.
  const Ref<DataRaidRoom>& CurrentRoomInfo() const { return _raid.Room; }
  const Ref<ChatManager>& Chat() const { return _raid.Chat; }
  const List<Ref<DataRaidUser>>& Users() const { return _raid.Users; }
  const List<Ref<DataRaidBattleNodeLog>>& BattleLogs() const { return _raid.BattleLogs; }

  // Outside a room these do nothing.
  Task<> StartRaid();
  Task<> SetPublic();
  /// Tells the others, then moves to the battle.
  Task<> BattleStart(Ref<DataRaidBattleRoom> room);
  /// Reaches the device with the next save: should the game be killed before `BattleResult`, the next start tells it.
  void NoteResult(int32_t index, bool isClear, int64_t bossDamage, int32_t monsterKillCount) const;
  /// Where the line is down, the player reads that it is told later.
  Task<> BattleResult(int32_t index, bool isClear, int64_t bossDamage, int32_t monsterKillCount);
  /// Tells how the player's last battle has ended, if the others don't know it yet, and waits until it counts. False
  /// where that can't be done now: it may still decide the raid, and what the player gets for it.
  Task<bool> SettleResultAsync();
  // Of these two, one answers true, once. Its caller grants the reward and saves without waiting for anything else.
  Task<bool> ClearReward() { return RewardAsync(true); }
  Task<bool> FailReward() { return RewardAsync(false); }

  /// The player's own; null before their first battle.
  Ref<DataRaidBattleNodeLog> LatestBattleStartLog() const;
  /// True while the player has to wait for their next battle.
  bool IsBattleReadyByCoolTime() const;
  /// The starts of the battles that are running now: of each member the last, if it can still bring a result.
  List<Ref<DataRaidBattleNodeLog>> GetLogByBattlePlaying() const;
  /// Also true outside a room.
  bool IsRewarded() const;
  /// Its time is up, and so are its last battles.
  bool IsRaidFailed() const;
  /// Whether the player has fought enough for the reward.
  bool IsBattleEntry(bool isBossCheck) const;
  int32_t GetEntryCount() const;
  int64_t GetRaidBossDamage() const;

  Observable<>& OnRaidCreate() { return _subjectRaidCreate; }
  Observable<>& OnRaidJoin() { return _subjectRaidJoin; }
  Observable<>& OnRaidClosed() { return _subjectRaidClosed; }
  /// Switches the events below on or off.
  bool SendEventActivate(bool enable) { return _sendEvent = enable; }
  Observable<Ref<DataRaidRoom>>& OnRoomListAdd() { return _subjectRoomListAdd; }
  Observable<Ref<DataRaidRoom>>& OnRoomListUpdate() { return _subjectRoomListUpdate; }
  Observable<Ref<DataRaidRoom>>& OnRoomEnter() { return _subjectRoomEnter; }
  Observable<Ref<DataRaidRoom>>& OnRoomInfoUpdate() { return _subjectRoomInfoUpdate; }
  Observable<Ref<DataRaidUser>>& OnUserEnter() { return _subjectUserEnter; }
  Observable<Ref<DataRaidBattleNodeLog>>& OnBattleLog() { return _subjectBattleLog; }

private:
  /// All that belongs to one raid. It ends when this is replaced.
  struct Raid {
    Raid();

    Ref<DataRaidRoom> Room;
    Ref<ChatManager> Chat;
    List<Ref<DataRaidUser>> Users;
    List<Ref<DataRaidBattleNodeLog>> BattleLogs;
    Completion<> Known;
    bool IsGone = false;  // the server has forgotten the room
    std::vector<Ref<DatabaseListener>> Listeners;
  };

  bool MayEnter(bool isShowError);
  void Enter(Ref<DataRaidRoom> room);
  void CheckCurrentRaidEnd();
  static void ReturnCreationPoint();
  static void TakeEntryPoint();
  static void ForgetRoom();
  Task<bool> TellResultAsync();
  static Task<bool> SendResultAsync();
  static void ForgetResult(const std::string& key);
  Task<> KeepTellingAsync();
  Task<> EndLastBattleAsync();
  Task<bool> RewardAsync(bool isClear);
  Ref<DataRaidUser> FindUser(const std::string& uid) const;

  void JoinRoomEventRegist(Ref<DataRaidRoom> room);
  void UpdateRoom(const Ref<DataRaidRoom::DTO>& dto);
  void AddLine(const std::string& text, int64_t ts);
  void HearUser(const DatabaseSnapshot& child);
  void HearRoom(const DatabaseSnapshot& node);
  void HearBattleLog(const DatabaseSnapshot& child);
  void HearListedRoom(const DatabaseSnapshot& child);
  void HearListedRoomChange(const DatabaseSnapshot& child);
  Ref<DataRaidRoom> FindListedRoom(const std::string& roomid) const;

  Ref<SDKFirebaseDatabase> _db;
  Raid _raid;
  List<Ref<DataRaidRoom>> _rooms;
  std::vector<Ref<DatabaseListener>> _listListeners;
  bool _sendEvent = true;
  std::optional<Task<bool>> _telling;              // the last result
  bool _isEntering = false, _isRewarding = false;  // while the database is asked: a second tap must not ask again

  Subject<> _subjectRaidCreate, _subjectRaidJoin, _subjectRaidClosed;
  Subject<Ref<DataRaidRoom>> _subjectRoomListAdd, _subjectRoomListUpdate, _subjectRoomEnter, _subjectRoomInfoUpdate;
  Subject<Ref<DataRaidUser>> _subjectUserEnter;
  Subject<Ref<DataRaidBattleNodeLog>> _subjectBattleLog;
};

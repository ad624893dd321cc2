#pragma once
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/raid/DataRaidUser.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// `Failed`: the database hasn't taken the entry.
ENUM(RoomEnterResult, Success, NotFoundRoom, MaxUser, Closed, LowEntryEquipLevel, InvalidServer, Failed)

/// Raid rooms and their members in the database. A room's id has six digits; members never leave. Entering takes two
/// writes, a place and the member's record: where the second fails, the server gives the place to others again.
class DB_RaidRoomUseCase : public Object {
public:
  static constexpr const char* Collection = "Raid";
  /// The room is null but for `Success`.
  using Entry = std::pair<RoomEnterResult, Ref<DataRaidRoom>>;

  DB_RaidRoomUseCase();

  DatabaseReference GetRoomReference() const { return _rootMain; }
  DatabaseReference GetRoomReference(const std::string& roomid) const { return _rootMain.Child(roomid); }
  DatabaseReference GetUserReference(const std::string& roomid) const { return _rootUser.Child(roomid); }

  /// Null where there is no such level, no free id was found or the database hasn't taken it.
  Task<Ref<DataRaidRoom>> CreateRoom(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t level,
                                     bool isPublic, int32_t entryLevel);
  /// Whoever is new there owes an entry point, for which `OpenClaim::RaidEntry` notes the room. A member is let in
  /// again whatever the room's state. Throws where the database can't tell whether this is one.
  Task<Entry> EnterRoom(std::string roomId, Ref<UserDataModel> user, Ref<UserCharacterModel> character);
  /// Throws where the read fails.
  Task<bool> IsMember(std::string roomId);
  /// Whether its time is up for others, or it's won. False as well where nobody can tell.
  Task<bool> IsOver(std::string roomId);
  /// Null where there is no such room, or the player isn't one of its members; throws where the read fails.
  Task<Ref<DataRaidRoom>> ReEnterRoom(std::string roomId);
  /// The player as the other members see them.
  Ref<DataRaidUser::DTO> CreateUser(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& character) const;

  /// Marks the player's reward as taken, and with a clear the room as cleared. True exactly once: then the caller
  /// grants it.
  Task<bool> Reward(std::string roomid, bool isClear);
  /// Whether the player has never had the reward that bears this mark: its answer was lost, or the only device whose
  /// save holds it is no longer the one that is played on.
  static bool IsRewardOwed(int64_t mark);
  /// Also true where nobody can tell.
  static bool HasHadRewardSince(int64_t time);
  /// At a login: for a save that knows of no reward yet, those from before this moment count as had.
  static void BeginToNoteRewards();

  // False where the database hasn't taken it.
  Task<bool> StartRaid(std::string roomId);
  Task<bool> Public(std::string roomId);

private:
  Task<Entry> JoinAsync(std::string roomId, int32_t equipLevel);
  DatabaseReference GetMemberReference(const std::string& roomid) const;

  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _rootMain, _rootUser;
};

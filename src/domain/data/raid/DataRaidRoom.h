#pragma once
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "engine/core/DateTime.h"
#include "engine/data/JsonValue.h"

class DataCharacterHero;
class DataDrop;
class UserCharacterModel;
class UserDataModel;
struct RaidMaster;

/// A raid that several players fight together. Its battle rooms are drawn with the time of its creation as the seed, so
/// that every member has the same. Times ending in Ts are Unix milliseconds, 0 for "not yet".
class DataRaidRoom : public Object {
public:
  struct DTO : Record {
    int32_t RaidLevel = 0;
    int32_t Public = 0;  ///< 1: listed for everybody.
    std::string OwnerUid;
    int64_t CreateTs = 0, StartTs = 0, ClearTs = 0;
    int32_t HeroId = 0;
    int32_t UserCount = 0, MaxUser = 0;
    std::string Nick;
    int32_t EntryEquipLevel = 0;  ///< The average that the equipment of whoever joins must have.
    FIELDS(RaidLevel, Public, OwnerUid, CreateTs, StartTs, ClearTs, HeroId, UserCount, MaxUser, Nick, EntryEquipLevel)
  };

  DataRaidRoom(const Ref<DTO>& dto, std::string roomId);
  /// A new room of this player; null where there is no such level.
  static Ref<DTO> CreateRoom(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& character, int32_t level,
                             bool isPublic, int32_t entryEquipLevel);
  /// The battle rooms stay as they are.
  void Update(const Ref<DTO>& dto);
  Ref<DTO> Dto() const;

  const std::string& RoomId() const { return _roomId; }
  int32_t RaidLevel() const { return _dto.RaidLevel; }
  bool IsPublic() const { return _dto.Public == 1; }
  const std::string& Nick() const { return _dto.Nick; }
  const std::string& OwnerUid() const { return _dto.OwnerUid; }
  int32_t UserCount() const { return _dto.UserCount; }
  int32_t MaxUser() const { return _dto.MaxUser; }
  int32_t EntryEquipLevel() const { return _dto.EntryEquipLevel; }
  const Ref<DataCharacterHero>& HeroForIcon() const { return _heroForIcon; }

  /// Null for a level that the tables don't know; such a raid is closed and has no battle rooms.
  const Ref<RaidMaster>& Master() const { return _master; }
  const Ref<DataDrop>& ClearDrop() const { return _clearDrop; }
  const Ref<DataDrop>& ClearDropOwner() const { return _clearDropOwner; }
  /// That of the boss first.
  const List<Ref<DataRaidBattleRoom>>& BattleRooms() const { return _battleRooms; }
  /// Null where there is none.
  Ref<DataRaidBattleRoom> FindBattleRoom(int32_t index) const;
  int32_t UnlockRoomCount() const { return _unlockRoomCount; }
  bool IsBossUnlock() const;
  bool IsClear() const;

  int64_t CreateTs() const { return _dto.CreateTs; }
  int64_t StartTs() const { return _dto.StartTs; }
  int64_t ClearTs() const { return _dto.ClearTs; }
  DateTime CreateTime() const { return DateTime::FromUnixMs(_dto.CreateTs); }
  DateTime StartTime() const { return DateTime::FromUnixMs(_dto.StartTs); }
  /// When it starts without its owner.
  DateTime AutoStartTime() const;
  /// Once that time has come.
  void ForceStartByAuto();
  DateTime CloseTime() const;
  bool IsClosed() const { return IsClosedSince(0); }
  bool IsClosedSince(int32_t seconds) const;
  /// The most that one of its battles takes, from its start to word of its end.
  int32_t BattleSeconds() const { return _battleSeconds; }
  /// Even a battle that began in the last second is over.
  bool IsClosedLastChance() const { return IsClosedSince(_battleSeconds); }
  /// Too little time is left to offer it to others.
  bool IsClosedForList() const;

private:
  void DrawBattleRooms(int32_t world);

  DTO _dto;
  std::string _roomId;
  int32_t _unlockRoomCount = 0, _battleSeconds = 0;
  Ref<DataCharacterHero> _heroForIcon;
  Ref<RaidMaster> _master;
  Ref<DataDrop> _clearDrop, _clearDropOwner;
  List<Ref<DataRaidBattleRoom>> _battleRooms;
};

/// A room as transactions of the database see it.
struct DataRaidRoomExtension {
  static JsonValue::Members ToDic(const Ref<DataRaidRoom::DTO>& dto);
  /// What is missing is 0 or empty; a value of another kind throws a `DataError`.
  static Ref<DataRaidRoom::DTO> ToRaidRoomDTO(const JsonValue& dic);
};

#pragma once
#include <map>

#include "services/data/DatabaseHost.h"

/// A game enters a raid room in two writes: it raises the room's count, then leaves its member record. Between them the
/// player holds a seat. Only a seat gives the right to a record, and one that gets none is free again.
class RaidSeats {
public:
  explicit RaidSeats(DatabaseHost& database) : _database(database) {}

  /// "1/RaidRoomUser/000123/PLAYER" of "1/Raid/000123".
  static DataPath MemberPlace(const DataPath& room, const std::string& uid);

  bool IsMember(const DataPath& room, const std::string& uid) const;
  bool IsMemberOrSeated(const DataPath& room, const std::string& uid) const;
  void Seat(const DataPath& room, const std::string& uid);
  /// For a start: whoever held a seat as the server ended has lost it.
  void FreeLost();
  /// To be called every second.
  void FreeUnused();

private:
  /// A room in which nobody is left goes.
  void SetCount(const DataPath& room, int64_t count);

  struct Held {
    DataPath room;
    std::string uid;
    int64_t until;
  };
  DatabaseHost& _database;
  std::map<std::string, Held> _seats;  // by the member's place
};

#pragma once
#include "services/players/RaidFights.h"
#include "services/players/RaidSeats.h"

/// A record in a shared place, before and after a write.
struct SharedRecord {
  const DatabaseHost& database;
  const RaidSeats& seats;
  const RaidFights& fights;
  const std::string& player;
  const DataPath& path;
  const DataNode& before;
  const DataNode& after;
};

/// How a record may change: as this server sees it, and as nearly as the rules of hosted databases can say it. In
/// those,
/// "$root" and "$id" are the first and the last key of the record's place, "$room" that of a raid.
struct Form {
  bool (*Fits)(const SharedRecord&);
  std::string Condition;
};

namespace Forms {
constexpr int64_t ClockErrorMs = 60 * 1000ll;  ///< That a game may be ahead: it goes by the server's clock.

/// Any record will do, within the size of its place.
extern const Form Free;
extern const Form OpenMessage, RoomMessage, RaidRoom, RaidMember, RaidLog;
}  // namespace Forms

/*
 * Keeps a map of held seats beside the database, so that a room's count can cover players whose
 * member record is still to come. Once a seat's time is over, the count stands if the record is
 * there and otherwise falls by one. After a start the map is empty, so counts are compared with
 * the records themselves.
 */
#include "services/players/RaidSeats.h"

#include "engine/core/Calendar.h"
#include "engine/data/JsonValue.h"

namespace {
constexpr int64_t SeatSeconds = 20;  // a game gives up on a write after 15
}

DataPath RaidSeats::MemberPlace(const DataPath& room, const std::string& uid) {
  return DataPath(room[0]) / "RaidRoomUser" / room[2] / uid;
}

bool RaidSeats::IsMember(const DataPath& room, const std::string& uid) const {
  return _database.Find(MemberPlace(room, uid));
}

bool RaidSeats::IsMemberOrSeated(const DataPath& room, const std::string& uid) const {
  return IsMember(room, uid) || _seats.contains(MemberPlace(room, uid).ToText());
}

void RaidSeats::Seat(const DataPath& room, const std::string& uid) {
  // Seating the same player again replaces the entry: the time starts anew, and only one count can
  // be given back.
  _seats[MemberPlace(room, uid).ToText()] = {room, uid, Calendar::UnixSeconds() + SeatSeconds};
}

void RaidSeats::FreeUnused() {
  std::erase_if(_seats, [&](auto& seat) {
    auto& [room, uid, until] = seat.second;
    if (until > Calendar::UnixSeconds()) return false;
    if (IsMember(room, uid)) return true;
    SetCount(room, _database[room]["UserCount"].ToInteger() - 1);
    return true;
  });
}

void RaidSeats::FreeLost() {
  // Gathered first and written afterwards, as SetCount can remove a room from the children being
  // walked here.
  std::vector<std::pair<DataPath, int64_t>> counts;
  for (auto& [root, all] : _database.Root().Children()) {
    for (auto& [id, room] : all["Raid"].Children()) {
      const auto members = int64_t(all["RaidRoomUser"][id].Children().size());
      if (room["UserCount"].ToInteger() > members) counts.emplace_back(DataPath(root) / "Raid" / id, members);
    }
  }
  for (auto& [room, count] : counts) SetCount(room, count);
}

void RaidSeats::SetCount(const DataPath& room, int64_t count) {
  count > 0 ? _database.Set(room / "UserCount", JsonValue(count)) : _database.Set(room, {});
}

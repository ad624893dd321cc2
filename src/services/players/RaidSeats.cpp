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
  _seats[MemberPlace(room, uid).ToText()] = {room, uid, Calendar::UnixSeconds() + SeatSeconds};
}

void RaidSeats::FreeUnused() {
  std::erase_if(_seats, [&](auto& seat) {
    auto& [room, uid, until] = seat.second;
    if (until > Calendar::UnixSeconds()) return false;
    if (IsMember(room, uid)) return true;
    const int64_t others = _database[room]["UserCount"].ToInteger() - 1;
    others > 0 ? _database.Set(room / "UserCount", JsonValue(others)) : _database.Set(room, {});
    return true;
  });
}

#include "services/players/Rights.h"

#include <algorithm>

#include "engine/core/Calendar.h"
#include "framework/network/RequestRecords.h"

namespace {
enum class Who { Nobody, Everybody, Players, Owner };

/// A record in a shared place, before and after a write.
struct Record {
  const DatabaseHost& database;
  const RaidSeats& seats;
  const std::string& player;
  const DataPath& path;
  const DataNode& before;
  const DataNode& after;
};

constexpr size_t LargestRecord = 16 << 10, LargestTeam = 128 << 10;  // of a shared place, as JSON

const DataNode& AccountOf(const Record& record) { return record.database[DataPath("account") / record.player]; }

bool IsOwnNick(const Record& record, std::string_view nick) {
  return std::ranges::any_of(AccountOf(record).Children(), [&](auto& onServer) {
    return std::isdigit(onServer.first[0]) && onServer.second.ToText() == nick;
  });
}

/// Where several game servers meet, the sign of the sender's own stands in front, such as "[S2] ".
bool IsUnderOwnNick(const Record& record) {
  constexpr size_t longestSign = 16;
  const std::string shown = record.after["nick"].ToText();
  const size_t end = shown.starts_with('[') ? shown.find("] ") : shown.npos;
  if (shown.empty()) return !record.after["nick"].HasChildren();
  return IsOwnNick(record, shown) || (end < longestSign && IsOwnNick(record, std::string_view(shown).substr(end + 2)));
}

/// A line of the game itself: one of its two fixed texts, with the number of a new room or the name of the member who
/// leaves. It has no room for other words.
bool IsRaidNotice(const Record& record) {
  auto& line = record.after;
  const bool hasOtherWords = std::ranges::any_of(line.Children(), [&](auto& field) {
    auto& [name, value] = field;
    const bool isWords = value.HasChildren() || !value.ToText().empty();
    return isWords && name != "uid" && name != "msg" && name != "nick";
  });
  if (line["uid"].ToText() != "raid" || hasOtherWords || !IsUnderOwnNick(record)) return false;
  const std::string argument = line["msg"].ToText();
  switch (line["locale"].ToInteger()) {
    case 1: return argument.size() == 6 && std::ranges::all_of(argument, ::isdigit);
    case 2: return IsOwnNick(record, argument);
    default: return false;
  }
}

/// A chat line: new, no longer than what a game lets its player type, and under the player's own name; those of the
/// operators ("gm") come from operators only. Games listen to the last few keys, so that keys from the future would
/// hide everything that is said after them.
bool IsMessage(const Record& record) {
  constexpr size_t mostBytes = 256;  // of 60 letters
  if (!record.before.IsEmpty() || record.after["msg"].ToText().size() > mostBytes ||
      record.path.Last() > DatabaseHost::KeyBegin(Calendar::UnixMs() + Rights::ClockErrorMs))
    return false;
  auto sender = record.after["uid"].ToText();
  return IsRaidNotice(record) ||
         (!sender.empty() && sender == AccountOf(record)["open_id"].ToText() && IsUnderOwnNick(record));
}

/// Operators can silence a player in the open channels, though not in a raid's own room.
bool IsOpenMessage(const Record& record) {
  return IsMessage(record) &&
         (IsRaidNotice(record) || AccountOf(record)["chat_block"].ToInteger() <= Calendar::UnixMs());
}

DataPath RoomOf(const Record& record) { return DataPath(record.path[0]) / "Raid" / record.path[2]; }

bool IsRoomMessage(const Record& record) {
  return record.seats.IsMember(RoomOf(record), record.player) && IsMessage(record);
}

/// An entry of a raid's battle log: new, and about a member's own fight.
bool IsRaidLog(const Record& record) {
  return record.before.IsEmpty() && record.after["Uid"].ToText() == record.player &&
         record.seats.IsMember(RoomOf(record), record.player);
}

/// The mark of a reward that was taken stays. So does the name, also when the player takes another one.
bool IsRaidMember(const Record& record) {
  if (record.before["nick"].ToJson() != record.after["nick"].ToJson() && !IsUnderOwnNick(record)) return false;
  const int64_t rewarded = record.before["reward"].ToInteger();
  if (rewarded != 0 && record.after["reward"].ToInteger() != rewarded) return false;
  return !record.after.IsEmpty() && record.seats.IsMemberOrSeated(RoomOf(record), record.player);
}

/// Lists order rooms by these, and a text would come after every number.
bool HasOnlyNumbers(const DataNode& room) {
  return std::ranges::all_of(room.Children(), [](auto& field) {
    return field.first == "OwnerUid" || field.first == "Nick" || std::holds_alternative<int64_t>(field.second.Plain());
  });
}

/// Any record will do, within the size of its place.
bool IsRecord(const Record&) { return true; }

/// A raid room: made by its owner where there is none, joined one by one until it is full, started and opened by the
/// owner, cleared by its members, who may fetch their reward long after. One from the future would stay the newest in
/// everybody's list.
bool IsRaidRoom(const Record& record) {
  auto& [database, seats, player, path, before, after] = record;
  if (!HasOnlyNumbers(after)) return false;
  const std::string nick = after["Nick"].ToText();
  bool isNew = after["OwnerUid"].ToText() == player && (nick.empty() || IsOwnNick(record, nick)) &&
               after["UserCount"].ToInteger() == 1 &&
               after["CreateTs"].ToInteger() <= Calendar::UnixMs() + Rights::ClockErrorMs;
  if (before.IsEmpty()) return isNew;
  auto mayChange = [&](std::string_view field) {
    if (before[field].ToJson() == after[field].ToJson()) return true;
    if (field == "StartTs" || field == "Public") return before["OwnerUid"].ToText() == player;
    if (field == "ClearTs") return seats.IsMember(path, player);
    if (seats.IsMemberOrSeated(path, player)) return false;
    int64_t count = after[field].ToInteger();
    return field == "UserCount" && count == before[field].ToInteger() + 1 && count <= before["MaxUser"].ToInteger();
  };
  auto mayChangeAll = [&](const DataNode& node) {
    return std::ranges::all_of(node.Children(), [&](auto& child) { return mayChange(child.first); });
  };
  return !after.IsEmpty() && mayChangeAll(before) && mayChangeAll(after);
}

/// Games write the token of their login into the save, with all of it or beside the children that they change. A device
/// that hasn't heard of a later login yet would replace the newer save with its own.
bool IsFromReplacedLogin(const DatabaseHost& database, const DataPath& path, const DataNode& node) {
  if (path.Size() < 3 || path[1] != "userinfo") return false;
  // The same holds while an operator works on the save, until the login that brings what they have written.
  if (database[DataPath("account") / DataPath(path[2]) / "login_code" / path[0]].ToInteger() != 0) return true;
  bool isWhole = path.Size() == 3;
  if (!isWhole && path[3] != "Session") return false;
  std::string session = (isWhole ? node["Session"] : node).ToText();
  std::string latest = database[DataPath(path[0]) / "device" / DataPath(path[2]) / "Login/Session"].ToText();
  return !session.empty() && !latest.empty() && session != latest;
}

/// A place and everything below it. "{server}" stands for a game server's number, "{shared}" for that or a place that
/// several of them share, "{player}" for a player's id, "*" for any key. An owner is the player who is named. With a
/// form, the place is a record that only changes as the form says.
struct Rule {
  DataPath place;
  Who reads, writes;
  bool (*form)(const Record&) = nullptr;
  size_t largest = LargestRecord;
};

const std::vector<Rule>& Rules() {
  using enum Who;
  static const std::vector<Rule> rules = {
      {"union/remote", Everybody, Nobody},
      {"{server}/userinfo/{player}", Owner, Owner},
      {"{server}/userinfo_manual/{player}", Owner, Owner},
      {"{server}/userinfo_backup/{player}", Owner, Owner},
      {"{server}/userid/{player}", Owner, Nobody},
      {"{server}/device/{player}", Owner, Owner},
      {"{server}/offline/{player}", Players, Owner, IsRecord},
      {"{server}/log_db/{player}", Owner, Owner},
      {"{server}/battle_log/{player}", Owner, Owner},
      {"{server}/doctor/{player}", Owner, Nobody},
      {"{server}/gift/{player}", Owner, Nobody},
      {"{server}/gift_all", Players, Nobody},
      {"{server}/change_nick/{player}", Owner, Nobody},
      {"account/{player}", Owner, Nobody},
      {"push/{player}", Owner, Nobody},
      {"push_all", Players, Nobody},
      {"reset_user/{player}", Owner, Owner},
      {"different_link_user/{player}", Owner, Owner},

      {"{server}/pvp_score/*/*/{player}", Players, Owner, IsRecord},
      {"{server}/pvp_user/{player}", Players, Owner, IsRecord, LargestTeam},
      {"{server}/pvp_battle", Players, Nobody},
      {"{server}/user_stage_score/{player}", Players, Owner, IsRecord},
      {"{server}/user_defence_score/{player}", Players, Owner, IsRecord},
      {"{server}/user_nodieboss_score/{player}", Players, Owner, IsRecord},
      {"union/user_nodieboss_score/{player}_{server}", Players, Owner, IsRecord},
      {"{shared}/ranked_stage", Players, Nobody},
      {"{shared}/ranked_stage_difficulty", Players, Nobody},
      {"{shared}/ranked_defence", Players, Nobody},
      {"{shared}/ranked_nodieboss", Players, Nobody},
      {"{server}/ranked_pvp", Players, Nobody},

      {"{shared}/chat/*", Players, Nobody},
      {"{shared}/chat/*/*", Players, Players, IsOpenMessage},
      {"{shared}/raid_notify", Players, Nobody},
      {"{shared}/raid_notify/*", Players, Players, IsOpenMessage},
      {"{shared}/RaidChat/*", Players, Nobody},
      {"{shared}/RaidChat/*/*", Players, Players, IsRoomMessage},
      {"{shared}/Raid", Players, Nobody},
      {"{shared}/Raid/*", Players, Players, IsRaidRoom},
      {"{shared}/RaidRoomUser/*", Players, Nobody},
      {"{shared}/RaidRoomUser/*/{player}", Players, Owner, IsRaidMember, LargestTeam},
      {"{shared}/RaidBattle/*", Players, Nobody},
      {"{shared}/RaidBattle/*/*", Players, Players, IsRaidLog},
  };
  return rules;
}

/// Whether the settings name such a game server, or such a place that several of them share for their raids.
bool IsKnown(const DatabaseHost& database, std::string_view key, std::string_view field) {
  return std::ranges::any_of(database["union/remote/ServerLive/Servers"].Children(), [&](auto& server) {
    auto& value = server.second[field];
    return !key.empty() && key == (field == "RaidPath" ? value.ToText() : std::to_string(value.ToInteger()));
  });
}
bool IsServer(const DatabaseHost& database, std::string_view key) { return IsKnown(database, key, "ServerIndex"); }

/// Whether a path lies at or below the rule's place; if so, whose place it is.
bool Matches(const DatabaseHost& database, const Rule& rule, const DataPath& path, std::string_view& owner) {
  if (path.Size() < rule.place.Size()) return false;
  for (size_t i = rule.place.Size(); i-- > 0;) {
    std::string_view wanted = rule.place[i], key = path[i];
    if (wanted == "{player}") {
      owner = key;
    } else if (wanted == "{player}_{server}") {
      size_t end = key.rfind('_');
      if (end == key.npos || !IsServer(database, key.substr(end + 1))) return false;
      owner = key.substr(0, end);
    } else if (wanted == "{server}") {
      if (!IsServer(database, key)) return false;
    } else if (wanted == "{shared}") {
      if (key != "union" && !IsServer(database, key) && !IsKnown(database, key, "RaidPath")) return false;
    } else if (wanted != "*" && wanted != key) {
      return false;
    }
  }
  return true;
}

/// A ban from one game server also holds where several of them meet.
bool IsBannedAt(const DatabaseHost& database, const std::string& uid, const std::string& root) {
  if (IsServer(database, root)) return Rights::IsBanned(database, uid, root);
  return std::ranges::any_of(database.Root()["account"][uid]["login_code"].Children(),
                             [&](auto& code) { return Rights::IsBanned(database, uid, code.first); });
}

bool Is(const PlayerSession& player, Who who, std::string_view owner) {
  switch (who) {
    case Who::Nobody: return false;
    case Who::Everybody: return true;
    case Who::Players: return !player.Uid.empty();
    case Who::Owner: return !player.Uid.empty() && player.Uid == owner;
  }
  return false;
}
}  // namespace

bool Rights::MayRead(const PlayerSession& player, const DataPath& path) const {
  if (player.IsOperator) return !path.IsRoot();
  return std::ranges::any_of(Rules(), [&](auto& rule) {
    std::string_view owner;
    return Matches(_database, rule, path, owner) && Is(player, rule.reads, owner);
  });
}

bool Rights::MayListen(const PlayerSession& player, const DataPath& path) const {
  const bool isRanking = path[1].starts_with("ranked_") || path[1].starts_with("pvp_");
  return MayRead(player, path) && (player.IsOperator || !isRanking || path.Last().starts_with(player.Uid));
}

bool Rights::IsBanned(const DatabaseHost& database, std::string_view uid, std::string_view server) {
  return database.Root()["account"][uid]["login_code"][server].ToInteger() == int64_t(ErrorCode::BLACK_USER);
}

bool Rights::MayWrite(const PlayerSession& player, const DataPath& path, const DataNode& node) const {
  if (player.IsOperator) return !path.IsRoot();
  if (IsFromReplacedLogin(_database, path, node)) return false;
  for (auto& rule : Rules()) {
    std::string_view owner;
    if (!Matches(_database, rule, path, owner) || !Is(player, rule.writes, owner)) continue;
    if (!rule.form) return true;
    if (IsBannedAt(_database, player.Uid, path[0])) return false;

    DataPath place = path;
    while (place.Size() > rule.place.Size()) place = place.Parent();
    auto& before = _database[place];
    DataNode after = before;
    after.Set(path.After(place.Size()), node);
    std::string json = after.ToJson();
    if (json == before.ToJson()) return true;  // whoever got no answer sends the same again
    if (json.size() <= rule.largest && rule.form({_database, _seats, player.Uid, place, before, after})) return true;
  }
  return false;
}
